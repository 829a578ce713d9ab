/** Made by the build: the packages beside this file, and the instructions (`*.md`) that lie in their folders. */
declare const teaching: {
  readonly hostPackages: readonly {
    readonly name: string;
    readonly version: string;
    readonly tier: "public" | "internal" | "development-only";
  }[];
  readonly instructions: readonly {
    readonly id: string;
    readonly title: string;
    readonly description: string;
    readonly package: { readonly name: string; readonly version: string };
    readonly body: string;
  }[];
};
export default teaching;
