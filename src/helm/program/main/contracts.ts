import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

export type HelmRun = {
  readonly args: readonly string[];
  /** What helm works on. Without a cluster it knows of none. */
  readonly clusterId?: string | undefined;
  readonly namespace?: string | undefined;
  /** What it reads on its standard input. */
  readonly input?: string | undefined;
  readonly signal?: AbortSignal | undefined;
};

/** Runs the helm that comes with the application, and gives what it wrote. Rejects with what helm says. */
export const runHelmInjectionToken =
  getServiceInjectionToken<(run: HelmRun) => Promise<string>>("run-helm");

/** The SHA-256 digest of the helm that comes with the application: `.for("linux").for("x64")` */
export const helmBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "helm-binary-checksum",
  cardinality: "zero-or-one",
})();

/**
 * Lets a text that comes from a cluster, a repository or a user be an argument of its own. One that helm would
 * take for an option could have it run a program.
 */
export const toArgument = (text: string): string => {
  if (text.startsWith("-")) {
    throw new Error(`"${text}" can't be given to a program, as it begins with "-".`);
  }

  return text;
};
