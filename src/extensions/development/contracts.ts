import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { type ErrorResult, type OkResult, result } from "#core/utilities/results/result.ts";

// How the sources of extensions get onto this computer, and what is run there

type NpmOutcome = {
  /** Nothing when npm could not be started. */
  readonly exitCode: number | undefined;
  readonly output: string;
  /** All of it in a pseudo-terminal, which doesn't tell the two apart. */
  readonly standardOutput: string;
  readonly cancelled: boolean;
  /** Whether it asked what the caller does not answer. */
  readonly stoppedAtPrompt: boolean;
};

export type NpmOptions = {
  readonly cwd: string;
  readonly signal?: AbortSignal | undefined;
  /** Gets each line of the output as it comes. */
  readonly onLine?: ((line: string) => void) | undefined;
  /** Ends the run when npm asks this. */
  readonly stopAtPrompt?: RegExp | undefined;
  /**
   * Settings of npm, which hold whatever the user or the folder has set. They go by the environment, as other users of
   * the computer can read what a program is started with.
   */
  readonly settings?: Readonly<Record<string, string>> | undefined;
  /** Leaves out what the environment says of npm. */
  readonly isolated?: boolean | undefined;
  /** Some things npm only does for somebody who sits at a terminal. */
  readonly withPseudoTerminal?: boolean | undefined;
};

/** Runs npm to its end: `runNpm(["install"], { cwd })` */
export const runNpmInjectable =
  getServiceInjectionToken<(args: readonly string[], options: NpmOptions) => Promise<NpmOutcome>>(
    "run-npm",
  );

/** Whether the user has npm. Nothing until it has been looked for. */
export const npmIsInstalledInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean | undefined>>("npm-is-installed");

/** Where users get npm. */
export const npmDownloadPage = "https://nodejs.org/en/download";

/** The part of an output that says why something failed: its last lines. */
export const tailOf = (output: string): string =>
  output.trim().split(/\r?\n/).slice(-20).join("\n").slice(-2_000);

/**
 * The address of a repository for git, as a package in the registry names it. Whoever publishes a package writes
 * what he likes there: options and helper programs of git, or files of this computer, are refused.
 */
export const toCloneAddress = (repository: string): OkResult<string> | ErrorResult<string> => {
  const address = repository.trim().replace(/^git\+/, "");
  const { protocol, hostname } = URL.parse(address) ?? {};
  const isWebAddress =
    protocol !== undefined &&
    ["http:", "https:", "ssh:", "git:"].includes(protocol) &&
    /^[a-z\d[]/i.test(hostname ?? "");
  const isShortForm = /^[a-z\d_][\w.-]*@[a-z\d][\w.-]*:(?!:)[^\s-]\S*$/i.test(address);

  return isWebAddress || isShortForm
    ? result.ok(address)
    : result.error(`"${repository}" is no address of a repository that Ostrel clones from.`);
};
