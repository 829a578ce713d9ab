// What `ostrel-package-build` makes of imports that no module stands behind

/** All modules that match the pattern, such as "./**\/*.injectable.(ts|tsx)". */
declare module "*.injectable.(ts|tsx)" {
  const modules: readonly object[];
  export default modules;
}

/** An injectable for each stylesheet that matches the pattern, such as "./**\/!(_*).(scss|css)". */
declare module "*.(scss|css)" {
  const modules: readonly object[];
  export default modules;
}

/** The address of the picture, which stands in the built extension. */
declare module "*.svg" {
  const address: string;
  export default address;
}

declare module "*.png" {
  const address: string;
  export default address;
}
