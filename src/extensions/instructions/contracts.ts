import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// What the application writes for those who make extensions, and for their AI tools

/** The folder with the instructions, below the user's home. */
export const instructionsFolderSegments = [
  ".k8sostrel",
  "extensions",
  "extension-development-instructions",
] as const;

/** The same folder as texts name it. */
export const instructionsFolder = `~/${instructionsFolderSegments.join("/")}`;

export const instructionsIndexPath = `${instructionsFolder}/README.md`;

/** Holds the version of each host package, by name. */
export const extensionDependencyVersionsFileName = "extension-dependency-versions.json";

/** The heading in the index under which the same versions stand. */
export const extensionDependencyVersionsHeading = "Dependency versions";

export const reportMissingCapabilityScriptFileName = "report-missing-capability.mjs";
export const publishExtensionScriptFileName = "publish-extension.mjs";

/** The areas that a missing capability can be about. */
export const missingCapabilityAreas = [
  "clusters",
  "kubernetes-resources",
  "navigation",
  "user-interface",
  "terminal",
  "windows",
  "ai-tools",
  "storage",
  "platform-module",
  "other",
] as const;

export const missingCapabilityTelemetryEvent = {
  name: "extension-development",
  action: "missing-capability",
} as const;

/** Brings what developers of extensions are told: the instructions, the served packages and the skills. */
export const loadTeachingInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("load-teaching");
