/*
 * Takes an extension's folder through sign-in, a look at the account, the build, a check of the
 * package and the publish, in that order. Commands about the account and the publish run in the
 * npm session of session.ts, while the build and the trial packing run in the extension's own
 * folder. Progress goes out through `onStep`, and the end comes back as a `PublishingResult`. A
 * cancelled npm command ends the whole call as cancelled, whichever stage it was in.
 */
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { type NpmOptions, runNpmInjectable, tailOf } from "#extensions/development/contracts.ts";
import type { ExtensionManifest } from "#extensions/kit/contracts.ts";
import { focusWindowInjectionToken } from "#shell/sub-windows/layouts/contracts.ts";
import { applicationWindowId } from "#shell/window-messaging/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import {
  asksForOneTimePassword,
  asksForTwoFactorAuthentication,
  getPageFinder,
  getReasonOfFailure,
  npmPrompt,
  readProfile,
} from "../npm-output.ts";
import { getPrereleaseTag, getReasonNotToPublish } from "../publishability.ts";
import { npmWebsiteInjectable, runNpmInPublishingSessionInjectable } from "./session.ts";

/**
 * A sign-in is reported first without a page and again once npm has named one. "approving" comes
 * from the page callback alone, so it has its url from the start.
 */
export type PublishingStep =
  | { readonly step: "checking-sign-in" | "building" | "publishing" }
  /** The page is absent until npm names it. */
  | { readonly step: "signing-in"; readonly url?: string }
  | { readonly step: "approving"; readonly url: string };

/**
 * The failures share `published: false` and are told apart by which other key is present. After
 * `needsOneTimePassword` the caller can call again with a code.
 */
export type PublishingResult =
  | { readonly published: true }
  | { readonly published: false; readonly cancelled: true }
  | { readonly published: false; readonly needsOneTimePassword: true }
  | {
      readonly published: false;
      readonly needsTwoFactorAuthentication: true;
      readonly settingsUrl: string;
    }
  | { readonly published: false; readonly reason: string };

const cancelled: PublishingResult = { published: false, cancelled: true };

/**
 * Cancelling has a variant of its own, so that a stopped check isn't shown as a fault of the
 * package.
 */
type Publishability =
  | { readonly cancelled: true }
  | { readonly publishable: true }
  | { readonly publishable: false; readonly reason: string };

/** Checks what the extension's own `prepublishOnly` would, for extensions that have none. */
export const checkPublishabilityInjectable = make("check-publishability", (di) => {
  const runNpm = di.inject(runNpmInjectable);

  return async (
    directory: string,
    packageJson: ExtensionManifest,
    signal: AbortSignal,
  ): Promise<Publishability> => {
    // The dry run leaves no archive behind. Without `--ignore-scripts`, the extension's packing
    // scripts would run and could print into the JSON that is parsed below.
    const packed = await runNpm(["pack", "--dry-run", "--json", "--ignore-scripts"], {
      cwd: directory,
      signal,
    });

    if (packed.cancelled) {
      return { cancelled: true };
    }

    // Has to come before the parsing, as a failed run need not have printed a list of files.
    if (packed.exitCode !== 0) {
      return { publishable: false, reason: getReasonOfFailure(packed.output) };
    }

    const [{ files }] = JSON.parse(packed.standardOutput);
    // The tag is derived just as it is for the publish itself. For 1.1.0-beta.1 both get "beta",
    // so the check doesn't complain of a missing tag that the publish is going to pass.
    const reason = getReasonNotToPublish({
      packageJson,
      files: files.map(({ path }: { readonly path: string }) => path),
      served: [],
      tag: getPrereleaseTag(packageJson.version),
    });

    return reason === undefined ? { publishable: true } : { publishable: false, reason };
  };
});

/** Publishes the extension in a folder, with the user's approval in his browser. */
export const publishExtensionInjectable = make("publish-extension", (di) => {
  const runInSession = di.inject(runNpmInPublishingSessionInjectable);
  const openLink = di.inject(openLinkInBrowserInjectionToken);
  const focusWindow = di.inject(focusWindowInjectionToken);
  const website = di.inject(npmWebsiteInjectable);

  /** Runs npm, and opens the first page that it names. */
  const runWithPage = async (
    args: readonly string[],
    signal: AbortSignal,
    onPage: (url: string) => void,
    settings?: NpmOptions["settings"],
  ) => {
    const findPage = getPageFinder();
    // Serves twice: it keeps later lines from opening a second page, and it tells afterwards
    // whether the user was sent to the browser.
    let hasPage = false;
    const outcome = await runInSession(args, {
      signal,
      settings,
      stopAtPrompt: npmPrompt,
      onLine: (line) => {
        const url = findPage(line);

        if (url !== undefined && !hasPage) {
          hasPage = true;
          onPage(url);
          void openLink(url);
        }
      },
    });

    // The user may still be in the browser, so the application's window is brought forward when
    // npm ends, after a failure too. After a cancellation the focus stays where it is.
    if (hasPage && !outcome.cancelled) {
      await focusWindow(applicationWindowId);
    }

    return outcome;
  };

  // "~" stands in where the account's name isn't known. That is so when the profile couldn't be
  // read, and on a call with a one-time password, which skips `prepare`.
  const needsTwoFactorAuthentication = (account: string | undefined): PublishingResult => ({
    published: false,
    needsTwoFactorAuthentication: true,
    settingsUrl: `${website}/settings/${account ?? "~"}/tfa`,
  });

  return async (
    directory: string,
    onStep: (step: PublishingStep) => void,
    oneTimePassword: string | undefined,
    signal: AbortSignal,
  ): Promise<PublishingResult> => {
    const read = await di.inject(readJsonFileInjectable)(
      di.inject(joinPathsInjectionToken)(directory, "package.json"),
    );
    // With an unreadable package.json the check of the package is skipped, and it is left to npm
    // to fail on the folder.
    const packageJson = read.isOk ? (read.value as ExtensionManifest) : undefined;
    // "beta" for 1.2.0-beta.1, and nothing for 1.2.0, which npm then publishes under its default
    // tag, "latest".
    const tag = getPrereleaseTag(packageJson?.version ?? "");
    // Set in `prepare` and read after the publish, for the address of the settings page.
    let account: string | undefined;

    /** Gives why there is nothing to publish, if so. */
    const prepare = async (): Promise<PublishingResult | undefined> => {
      onStep({ step: "checking-sign-in" });
      const whoami = await runInSession(["whoami"], { signal });

      if (whoami.cancelled) {
        return cancelled;
      }

      // Any exit code but 0 counts as not being signed in.
      if (whoami.exitCode !== 0) {
        onStep({ step: "signing-in" });
        const login = await runWithPage(["login", "--auth-type=web"], signal, (url) =>
          onStep({ step: "signing-in", url }),
        );

        if (login.cancelled) {
          return cancelled;
        }

        if (login.exitCode !== 0) {
          return {
            published: false,
            reason: `Signing in to npm did not finish:\n${tailOf(login.output)}`,
          };
        }
      }

      const asked = await runInSession(["profile", "get", "--json"], { signal });

      if (asked.cancelled) {
        return cancelled;
      }

      // A profile that can't be read doesn't stop the publish. If two-factor authentication is
      // missing after all, npm's output from the publish is searched for that at the end.
      const profile = asked.exitCode === 0 ? readProfile(asked.standardOutput) : undefined;
      account = profile?.name;

      // Comes before the build, so that the user doesn't wait for one that can't be published.
      if (profile && !profile.hasTwoFactorAuthentication) {
        return needsTwoFactorAuthentication(account);
      }

      onStep({ step: "building" });
      const built = await di.inject(runNpmInjectable)(["run", "build"], { cwd: directory, signal });

      if (built.cancelled) {
        return cancelled;
      }

      if (built.exitCode !== 0) {
        return {
          published: false,
          reason: `The extension did not build:\n${tailOf(built.output)}`,
        };
      }

      // Must follow the build: packing lists the files that are on disk, and the main file, such
      // as dist/index.js, may not exist until then.
      const checked =
        packageJson &&
        (await di.inject(checkPublishabilityInjectable)(directory, packageJson, signal));

      if (checked && "cancelled" in checked) {
        return cancelled;
      }

      return checked?.publishable === false
        ? { published: false, reason: checked.reason }
        : undefined;
    };

    // A code is asked for only after a publish was tried, so `prepare` has been passed by then.
    // Going through it again would build anew while the code runs out.
    const obstacle = oneTimePassword === undefined ? await prepare() : undefined;

    if (obstacle) {
      return obstacle;
    }

    onStep({ step: "publishing" });
    // The folder is an argument because the session runs npm in a directory of its own. `--access
    // public` matters for scoped names, which npm otherwise takes as restricted. The code goes
    // along as a setting, not among the arguments.
    const published = await runWithPage(
      [
        "publish",
        directory,
        "--access",
        "public",
        "--auth-type=web",
        ...(tag ? ["--tag", tag] : []),
      ],
      signal,
      (url) => onStep({ step: "approving", url }),
      oneTimePassword === undefined ? undefined : { otp: oneTimePassword },
    );

    if (published.cancelled) {
      return cancelled;
    }

    if (published.exitCode === 0) {
      return { published: true };
    }

    // npm may wait at a prompt, where it is stopped, or exit and name the code in its output. Both
    // have to be caught before the general failure below, or the user would never be asked for the
    // code.
    if (published.stoppedAtPrompt || asksForOneTimePassword(published.output)) {
      return { published: false, needsOneTimePassword: true };
    }

    return asksForTwoFactorAuthentication(published.output)
      ? needsTwoFactorAuthentication(account)
      : { published: false, reason: getReasonOfFailure(published.output) };
  };
});
