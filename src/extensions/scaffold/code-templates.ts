/*
 * Makes the contents of a newly scaffolded extension: manifest, compiler and npm settings,
 * sources, a first dist file, an ignore list and two pictures. The functions only return contents
 * and leave the writing to their caller. The name goes in as given, and the entry source, the
 * placeholder source and the dist file take their symbols and ids from one shared spec, so that
 * they agree with each other.
 */
import { camelCase } from "es-toolkit";
import { ostrelExtensionKeyword } from "#extensions/governance/contracts.ts";
import { ostrelExtensionManifestKey } from "./contracts.ts";

// What a new extension is made of, but for what people and AI tools read in it

/** The facts that the three sources of the placeholder have in common. */
export const getPlaceholderSpec = (name: string) => ({
  featureSymbol: `${camelCase(name)}Feature`,
  featureId: name,
  injectableSymbol: "placeholderStatusBarItemInjectable",
  injectableId: `${name}-placeholder-status-bar-item`,
  displayText: `Hello World: ${name}`,
  position: "right",
  orderNumber: 90,
});

/**
 * Each package that the generated sources or the dist file load has to be in this list, or the new
 * extension can't resolve it.
 */
const dependencies = [
  "@k8sostrel/feature-core",
  "@k8sostrel/injectable",
  "@k8sostrel/status-bar-contracts",
  "@k8sostrel/stylesheet-contracts",
  "react",
];
/**
 * `rimraf` is here for the `clean` script of the manifest.
 */
const devDependencies = [
  "@k8sostrel/package-build",
  "@k8sostrel/typescript",
  "@types/react",
  "rimraf",
];

/** `versions` has those that this build serves, or was made with. */
export const packageJsonTemplate = (name: string, versions: Readonly<Record<string, string>>) => {
  // Makes caret ranges, so that version 1.2.3 becomes "^1.2.3". `versions` needs an entry for each
  // name in both lists, since a missing one would be written as "^undefined".
  const toRanges = (names: readonly string[]) =>
    Object.fromEntries(names.map((each) => [each, `^${versions[each]}`]));

  // `main` names the built file, not the source. `type` has to stay "commonjs" as long as the dist
  // placeholder uses `require` and `exports`, which Node doesn't offer in a .js file of an ES
  // module package.
  return {
    name,
    version: "0.1.0",
    description: `Ostrel extension ${name}`,
    keywords: [ostrelExtensionKeyword],
    type: "commonjs",
    main: "./dist/index.js",
    files: ["dist", "assets", "README.md", "CHANGELOG.md"],
    [ostrelExtensionManifestKey]: { icon: "assets/icon.svg", banner: "assets/banner.svg" },
    scripts: {
      build:
        "ostrel-types-check && ostrel-extension-dependencies-check && ostrel-package-build --entry-point ./src/index.ts",
      clean: "rimraf dist",
      prepublishOnly: "npm run build && ostrel-extension-publish-check",
    },
    dependencies: toRanges(dependencies),
    devDependencies: toRanges(devDependencies),
  };
};

export const tsconfigTemplate = () => ({
  extends: "@k8sostrel/typescript/config/base.json",
  compilerOptions: { rootDir: "./src", outDir: "./dist" },
  include: ["./src/**/*.ts", "./src/**/*.tsx", "./package.json"],
});

/** The settings lead to the Ostrel of this computer, which no lock file should name. */
export const npmrcTemplate = (settings: Readonly<Record<string, string>>) =>
  Object.entries({ ...settings, "omit-lockfile-registry-resolved": true })
    .map(([name, value]) => `${name}=${value}\n`)
    .join("");

export const indexTsTemplate = (name: string) => {
  // For the name "my-tool" the symbol is `myToolFeature`, while the id stays "my-tool".
  const { featureSymbol, featureId, injectableSymbol } = getPlaceholderSpec(name);

  // Only the `${...}` parts are filled in here; the rest is written as it stands. The imports with
  // patterns aren't paths that a plain module lookup finds, so the build has to resolve them.
  // Nothing imports the placeholder by name: it takes part because its file name fits the first
  // pattern.
  return `import { getFeature, registerInjectablesFromModules } from "@k8sostrel/feature-core";
import injectableModules from "./**/*.injectable.(ts|tsx)";
import stylesheetModules from "./**/!(_*).(scss|css)";

// Every file named *.injectable.ts or *.injectable.tsx is part of the extension as soon as it is there, and so is
// every stylesheet whose name doesn't begin with "_".
export const ${featureSymbol} = getFeature({
  id: "${featureId}",
  register: (di) => {
    registerInjectablesFromModules(di, [...injectableModules, ...stylesheetModules]);

    // Or register something by yourself, say behind a flag. Its file then needs another name.
    // import { ${injectableSymbol} } from "./placeholder.injectable";
    // di.register(${injectableSymbol});
  },
});
`;
};

export const placeholderInjectableTsxTemplate = (name: string) => {
  const { injectableSymbol, injectableId, displayText, position, orderNumber } =
    getPlaceholderSpec(name);

  // With `getInjectable2`, `instantiate` returns a function that returns the item, whereas the
  // dist file uses `getInjectable` and returns the item directly. Keep that difference when
  // changing both. `as const` is written into the source so that the position keeps its literal
  // type instead of widening to string.
  return `import { getInjectable2 } from "@k8sostrel/injectable";
import { statusBarItemInjectionToken } from "@k8sostrel/status-bar-contracts";

const Placeholder = () => <span>${displayText}</span>;

export const ${injectableSymbol} = getInjectable2({
  id: "${injectableId}",
  injectionToken: statusBarItemInjectionToken,
  instantiate: () => () => ({
    Component: Placeholder,
    position: "${position}" as const,
    orderNumber: ${orderNumber},
  }),
});
`;
};

/** Does the same as the sources, so that the extension runs before its first build. */
export const distIndexJsPlaceholderTemplate = (name: string) => {
  // Taken from the same spec as the sources, so that the exported name and the ids stay the same
  // when a build replaces this file.
  const spec = getPlaceholderSpec(name);

  // Nothing compiles this text before it runs, hence `require` instead of imports and
  // `createElement` instead of JSX. The backticks around the command are escaped, as they would
  // otherwise end the template.
  return `// Ostrel has written this file, so that the extension runs at once. \`npm run build\` puts what is made of src/ here.
const { createElement } = require("react");
const { getFeature } = require("@k8sostrel/feature-core");
const { getInjectable } = require("@k8sostrel/injectable");
const { statusBarItemInjectionToken } = require("@k8sostrel/status-bar-contracts");

const Placeholder = () => createElement("span", null, "${spec.displayText}");

const ${spec.injectableSymbol} = getInjectable({
  id: "${spec.injectableId}",
  injectionToken: statusBarItemInjectionToken,
  instantiate: () => ({
    Component: Placeholder,
    position: "${spec.position}",
    orderNumber: ${spec.orderNumber},
  }),
});

exports.${spec.featureSymbol} = getFeature({
  id: "${spec.featureId}",
  register: (di) => di.register(${spec.injectableSymbol}),
});
`;
};

/**
 * The empty last entry makes the text end with a line break. As `dist/` is ignored, the
 * placeholder in it stays out of the repository too.
 */
export const gitignoreTemplate = () =>
  [
    "dist/",
    "node_modules/",
    ".claude/skills/ostrel-*/",
    ".agents/skills/ostrel-*/",
    ".claude/settings.json",
    "",
  ].join("\n");

export const iconSvgTemplate =
  () => `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128" viewBox="0 0 128 128">
  <!-- Replace this with an icon of your own. -->
  <rect width="128" height="128" rx="28" fill="#3d90ce"/>
  <path d="M38 46h14a12 12 0 1 1 24 0h14v16a12 12 0 1 1 0 24v12H38z" fill="#ffffff"/>
</svg>
`;

/**
 * The name is centred on x = 600, half of the width of 1200. SVG text doesn't wrap by itself, so a
 * long name stays on one line and may run over the edges.
 */
export const bannerSvgTemplate = (
  name: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="600" viewBox="0 0 1200 600">
  <!-- Replace this with a banner of your own, twice as wide as it is tall. -->
  <defs>
    <linearGradient id="background" x1="0" y1="0" x2="1" y2="1">
      <stop offset="0" stop-color="#3d90ce"/>
      <stop offset="1" stop-color="#1e3a5f"/>
    </linearGradient>
  </defs>
  <rect width="1200" height="600" fill="url(#background)"/>
  <text x="600" y="320" text-anchor="middle" font-family="sans-serif" font-size="72" fill="#ffffff">${name}</text>
</svg>
`;
