/*
 * Deals with what extensions do to a window: content that vanishes, contributions that fail to
 * render, and errors that need an owner. For a blank window the culprit comes from the error or
 * from the journal, is noted in the journal, and the window reloads; if that can't be done, a
 * restart in safe mode is requested. A failed contribution gets its extension turned off, while
 * for other errors the user is offered to do so, and the attribution adds the extension's name and
 * version.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { reloadWindowInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import {
  contributionFailedInjectionToken,
  ownerOfErrorInjectionToken,
  tellsOfWindowGoingDownInjectionToken,
  windowContentFailedInjectionToken,
} from "#core/failures/contracts.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { attributionOfErrorInjectionToken } from "#core/telemetry/contracts.ts";
import { extensionOfErrorInjectionToken } from "../contracts.ts";
import { activityJournalInjectable, type Diagnosis } from "./activity-journal.ts";
import { extensionAttributionOfErrorInjectable } from "./error-attribution.ts";
import { turnOffMisbehavingExtensionInjectable, verdictOnPreviousRunInjectable } from "./guard.ts";
import {
  findExtensionStoreInjectable,
  installationsByExtensionInjectable,
} from "./installations.ts";
import { extensionInjectable } from "./manifest.ts";
import { getVerdict } from "./verdict.ts";

/** `by` is the extension that did it, or those among which it has to be looked for. */
export const reloadBlankedWindowInjectable = make(
  "reload-blanked-window",
  (di) =>
    (by: string | Diagnosis | undefined): void => {
      // The condition also does the noting: `blanked` is called only if there is somebody to
      // blame, and has to succeed before the reload, because the next page learns from the journal
      // whom to hold back.
      if (by && di.inject(activityJournalInjectable).blanked(by)) {
        di.inject(reloadWindowInjectionToken)();
      } else {
        // The next page would not know, load it again, and so on without end.
        di.inject(requestRestartOfAppInSafeModeInjectionToken)({
          uiOrigin: "misbehaving-extensions",
        });
      }
    },
);

export const reloadWindowWithoutExtensionThatBlankedItInjectable = getInjectable({
  id: "reload-window-without-extension-that-blanked-it",
  injectionToken: windowContentFailedInjectionToken,
  instantiate: (di) => (error) => {
    const attribution = di.inject(extensionAttributionOfErrorInjectable)(error);

    // An error that can't be put down to an extension is left alone here, with neither log entry
    // nor reload.
    if (!attribution) {
      return;
    }

    const { packageJsonPath } = attribution;
    const logger = di.inject(prefixedLoggerInjectable, "MISBEHAVING-EXTENSIONS");
    logger.error(`"${packageJsonPath}" left the window showing nothing`, error);
    di.inject(reloadBlankedWindowInjectable)(packageJsonPath);
  },
});

/**
 * An extension that puts itself into the page as a whole takes out of it what the window shows. No error tells
 * whose doing that was, but the journal knows who was about something.
 */
export const watchWindowContentInjectable = make("watch-window-content", (di) => {
  // Looked up once, when this is instantiated. Another element that later takes the same id
  // doesn't count as the content.
  const content = document.querySelector("#app");
  const watching = new MutationObserver(() => {
    // The observer also reports changes that have nothing to do with the content. As long as this
    // element is somewhere in the document, they are ignored.
    if (content?.isConnected) {
      return;
    }

    // Comes first, so that further changes to the page before it reloads don't log and reload a
    // second time.
    watching.disconnect();
    // Judges the journal of this page as it stands now, not that of the page before.
    const verdict = getVerdict(di.inject(activityJournalInjectable).now());
    const suspect = verdict.kind === "culprit" ? verdict.packageJsonPath : undefined;
    const logger = di.inject(prefixedLoggerInjectable, "MISBEHAVING-EXTENSIONS");
    logger.error(`"${suspect ?? "an extension"}" took out of the page what the window shows`);
    // A search passes on its whole diagnosis, so that the next page knows which half to hold back.
    // With the verdicts "nothing" and "too-many-to-search" this is undefined, which leads to the
    // restart in safe mode.
    di.inject(reloadBlankedWindowInjectable)(
      verdict.kind === "search" ? verdict.diagnosis : suspect,
    );
  });

  return {
    /** From the first extension on. */
    start: () => {
      if (content) {
        // Without `subtree` only direct children are reported: on the root element that shows a
        // replaced body, on the body a removed child. Starting again does no harm, since observing
        // a node twice with the same observer only replaces the options.
        watching.observe(document.documentElement, { childList: true });
        watching.observe(document.body, { childList: true });
      }
    },
  };
});

export const extensionsTellOfWindowGoingDownInjectable = getInjectable({
  id: "extensions-tell-of-window-going-down",
  injectionToken: tellsOfWindowGoingDownInjectionToken,
  // A search or too many suspects count as well as a single culprit, since in each case an
  // extension may have brought the window down.
  instantiate: (di) => async () =>
    (await di.inject(verdictOnPreviousRunInjectable)).kind !== "nothing",
});

export const turnOffExtensionWhoseContributionFailedInjectable = getInjectable({
  id: "turn-off-extension-whose-contribution-failed",
  injectionToken: contributionFailedInjectionToken,
  instantiate: (di) => {
    const installations = di.inject(installationsByExtensionInjectable);
    // Holds installations rather than paths, so that the same extension can be handled again once
    // it is installed anew. Being weak, it doesn't keep old installations in memory.
    const handled = new WeakSet<object>();

    return async (error) => {
      const { packageJsonPath = "" } =
        di.inject(extensionAttributionOfErrorInjectable)(error) ?? {};
      const installation = installations.get(packageJsonPath);

      if (installation && !handled.has(installation)) {
        // Marked before the wait, because one broken contribution can raise several errors while
        // the turning off is still under way.
        handled.add(installation);
        await di.inject(turnOffMisbehavingExtensionInjectable)(
          packageJsonPath,
          "render-failure",
          "render-error",
          0,
        );
      }
    };
  },
});

/** Lets the user turn off the extension that an error comes from. */
export const extensionAsOwnerOfErrorInjectable = getInjectable({
  id: "extension-as-owner-of-error",
  injectionToken: ownerOfErrorInjectionToken,
  instantiate: (di) => async (error) => {
    const extension = di.inject(extensionOfErrorInjectionToken)(error);

    if (!extension) {
      return;
    }

    const store = await di.inject(findExtensionStoreInjectable)(extension.packageJsonPath);

    // The owner is named even if no store has the extension; there is then just no action to
    // offer.
    return {
      owner: { kind: "extension", name: extension.name },
      actions: store
        ? [
            {
              id: "turn-off-extension",
              label: "Turn off",
              act: () => store.disable(extension.packageJsonPath),
              clearsError: true,
            },
          ]
        : [],
    };
  },
});

/** Tells the makers which extension an error comes from. */
export const attributionOfErrorsOfExtensionsInjectable = getInjectable({
  id: "attribution-of-errors-of-extensions",
  injectionToken: attributionOfErrorInjectionToken,
  instantiate: (di) => async (error) => {
    const attribution = di.inject(extensionAttributionOfErrorInjectable)(error);

    if (!attribution) {
      return;
    }

    const extension = await di.inject(extensionInjectable, attribution.packageJsonPath);

    // Name and version come from the manifest, so without a readable one nothing is attributed.
    if (!extension.isOk) {
      return;
    }

    const { packageJsonPath, packageJson } = extension.value;
    const store = await di.inject(findExtensionStoreInjectable)(packageJsonPath);

    return {
      extensionName: packageJson.name,
      extensionVersion: packageJson.version,
      extensionInstalledAs: store?.installedAs,
      attributedBy: attribution.attributedBy,
    };
  },
});
