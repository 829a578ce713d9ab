/*
 * Keeps, by path of package.json, whether an extension has the internal tier, and carries that
 * from the application window to the others. Another window asks about one path, the listener
 * holds its answer back until that path is decided, and the reply lists the paths granted by then.
 * The asking window stores the list and its grant reads it synchronously, so known has to settle
 * before has is asked.
 */
import { observable, runInAction, when } from "mobx";
import { make } from "#core/container/injectable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { asInternalExtensionDependencyGrant } from "#extensions/kit/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";

// The application window decides which extensions get the internal tier, and the others ask it.

export const internalTierDecisionsInjectable = make("internal-tier-decisions", () => {
  // A missing key means undecided, which is not the same as false: waiting ends when the key is
  // there, whatever its value.
  const decisions = observable.map<string, boolean>();

  return {
    // Overwrites an earlier decision, unlike decideIfOpen, which keeps one.
    decide: (packageJsonPath: string, isGranted: boolean) =>
      runInAction(() => decisions.set(packageJsonPath, isGranted)),
    /** For an installation that ended before it came to that. */
    decideIfOpen: (packageJsonPath: string) =>
      runInAction(() => decisions.set(packageJsonPath, decisions.get(packageJsonPath) ?? false)),
    untilDecided: (packageJsonPath: string) => when(() => decisions.has(packageJsonPath)),
    // With a granted path "a" and a refused path "b", this gives just "a".
    granted: (): readonly string[] =>
      [...decisions].flatMap(([packageJsonPath, isGranted]) =>
        isGranted ? [packageJsonPath] : [],
      ),
  };
});

/** Answered once the application window has decided on the extension that is asked about. */
const extensionsWithInternalTierChannel = getRequestChannel<string, readonly string[]>(
  "extensions-with-internal-tier",
);

export const extensionsWithInternalTierListenerInjectableBunch =
  getWindowRequestListenerInjectableBunch({
    id: "extensions-with-internal-tier",
    channel: extensionsWithInternalTierChannel,
    windows: ["application"],
    handler: {
      instantiate: (di) => {
        const getDecisions = di.inject(internalTierDecisionsInjectable);

        return () => async (packageJsonPath) => {
          await getDecisions().untilDecided(packageJsonPath);

          return getDecisions().granted();
        };
      },
    },
  });

export const extensionsWithInternalTierInjectable = make(
  "extensions-with-internal-tier-of-the-application-window",
  (di) => {
    const requestFromWindow = di.inject(requestFromWindowInjectionToken);
    // Empty until the first answer, so before that has is false for any path. An answer replaces
    // the whole list.
    let paths: readonly string[] = [];

    return {
      /** Ends once the answer is in, or can't be had: then nobody is granted anything. */
      known: (packageJsonPath: string): Promise<void> =>
        requestFromWindow(
          applicationWindowId,
          extensionsWithInternalTierChannel,
          packageJsonPath,
        ).then((answer) => {
          paths = answer;
        }, noop),
      has: (packageJsonPath: string): boolean => paths.includes(packageJsonPath),
    };
  },
);

export const internalTierOfTheApplicationWindowGrantInjectable = asInternalExtensionDependencyGrant(
  {
    id: "internal-tier-of-the-application-window-grant",
    instantiate: (di) => {
      const getExtensions = di.inject(extensionsWithInternalTierInjectable);

      // The list is looked up at each call, so a grant function made before the answer came still
      // sees it afterwards.
      return () =>
        ({ packageJsonPath }) =>
          getExtensions().has(packageJsonPath);
    },
  },
);
