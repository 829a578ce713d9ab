import { instructionsIndexPath } from "#extensions/instructions/contracts.ts";

// A new extension, as the application writes it

/** Where the application looks in a `package.json` for the pictures of an extension. */
export const ostrelExtensionManifestKey = "ostrelExtension";

/** The extension that this build would write for a new name. Older ones are compared with it. */
export const currentScaffoldPathSegments = [".k8sostrel", "current-extension-scaffold"] as const;
export const currentScaffoldPath = `~/${currentScaffoldPathSegments.join("/")}`;

/** Stands in it wherever an extension has its own name. */
export const currentScaffoldExtensionName = "my-extension";

export const ideasSkillName = "ostrel-extension-development-ideas";
export const syncDependenciesSkillName = "ostrel-extension-development-sync-dependencies";
export const missingCapabilitySkillName = "ostrel-extension-development-missing-capability";
export const modernizeSkillName = "ostrel-extension-development-modernize";
export const publishSkillName = "ostrel-extension-development-publish";

/** The files and folders of a scaffold. */
export const scaffoldPathsFor = (directoryPath: string) => {
  const inFolder = (path: string) => `${directoryPath}/${path}`;

  return {
    directoryPath,
    packageJsonPath: inFolder("package.json"),
    tsconfigPath: inFolder("tsconfig.json"),
    srcIndexTsPath: inFolder("src/index.ts"),
    srcPlaceholderInjectableTsxPath: inFolder("src/placeholder.injectable.tsx"),
    distIndexJsPath: inFolder("dist/index.js"),
    gitignorePath: inFolder(".gitignore"),
    npmrcPath: inFolder(".npmrc"),
    readmeMdPath: inFolder("README.md"),
    changelogMdPath: inFolder("CHANGELOG.md"),
    assetsDirectoryPath: inFolder("assets"),
    iconSvgPath: inFolder("assets/icon.svg"),
    bannerSvgPath: inFolder("assets/banner.svg"),
    agentsMdPath: inFolder("AGENTS.md"),
    claudeDirectoryPath: inFolder(".claude"),
    claudeSettingsJsonPath: inFolder(".claude/settings.json"),
    extensionDevelopmentInstructionsPath: instructionsIndexPath,
  };
};

export type ScaffoldPaths = ReturnType<typeof scaffoldPathsFor>;
