import manifest from "#package.json" with { type: "json" };

/** The addresses and keys that this build was made with. */
export const buildSettings = manifest.config.settings;
