import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// Experiments: features in development, which the makers ship as signed extension packages

/** An experiment as users see it. */
export type LabExperiment = {
  readonly id: string;
  readonly name: string;
  readonly version: string;
};

/** The ids of those that the catalog offers to this application. Rejects when it can't be had. */
export const labExperimentsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly string[]>>("lab-experiments");

export const labExperimentInjectionToken =
  getServiceInjectionToken<(id: string) => Promise<LabExperiment>>("lab-experiment");

/**
 * Resolves once the files of an experiment are on the disk and verified. Rejects with a `LabExperimentSecurityError` when
 * they can't be.
 */
export const labExperimentIsSecureInjectionToken = getServiceInjectionToken<
  (id: string) => Promise<void>
>("lab-experiment-is-secure");

/** The path of an experiment's verified `package.json`. Rejects where there is none. */
export const labExperimentPackageJsonPathInjectionToken = getServiceInjectionToken<
  (id: string) => Promise<string>
>("lab-experiment-package-json-path");

export class LabExperimentSecurityError extends Error {
  override readonly name = "LabExperimentSecurityError";
}

export type LabFileLabel = "source" | "package-json";

/** The text that the makers sign for a file. It can't pass for that of another experiment or release. */
export const getSignedText = (
  { id, releaseTag }: { readonly id: string; readonly releaseTag: string },
  label: LabFileLabel,
  sha256: string,
): string => [id, releaseTag, label, sha256].join("\n");
