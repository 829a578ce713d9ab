/*
 * Tells the user and telemetry how the search for a misbehaving extension went. Both found and
 * notFound send an event and then show a notice with buttons, while searchStep only sends an
 * event. A notice goes to each registered way of showing errors, and one about a certain extension
 * is also recorded with its hide function, so that other code can take it away.
 */
import type { ReactNode } from "react";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { type Extension, reloadAllWindowsInjectionToken } from "../contracts.ts";
import type { Diagnosis } from "./activity-journal.ts";
import { errorNoticesOfExtensionsInjectable } from "./error-notices.ts";
import { findExtensionStoreInjectable } from "./installations.ts";
import type { Finder, Misbehaviour } from "./verdict.ts";

/** The misdeeds of extensions in words, to follow the name of one. */
export const misdeeds: Readonly<Record<Misbehaviour, string>> = {
  "crash-or-hang": "made the window crash or hang",
  "blank-window": "left the window showing nothing",
  "render-failure": "failed to draw what it adds to the window",
};

/** In the place of the notice that something made the window go down. */
const notificationId = "window-went-down";

type Action = { readonly label: string; readonly act: () => unknown };

const Notice = ({
  children,
  actions,
  onAct,
}: {
  readonly children: ReactNode;
  readonly actions: readonly Action[];
  /**
   * Receives the act instead of running it, so that the owner of the notice can remove it first.
   */
  readonly onAct: (act: Action["act"]) => void;
}) => (
  <Div $flex={{ direction: "vertical", gap: "xs" }}>
    <P>{children}</P>
    <Div $flex={{ direction: "horizontal", gap: "s", horizontalAlign: "right" }}>
      {actions.map(({ label, act }) => (
        <Button key={label} accent label={label} onClick={() => onAct(act)} />
      ))}
    </Div>
  </Div>
);

/** Tells the user which extension was turned off and why, or that none was found. */
export const misbehaviourReporterInjectable = make("misbehaviour-reporter", (di) => {
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
  const findStore = di.inject(findExtensionStoreInjectable);

  // The last parameter is the extension's id, left out when the notice is about none in
  // particular. Such a notice is not recorded among the errors of extensions.
  const show = (text: string, id: string, actions: readonly Action[], extension?: string) => {
    for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
      // The element refers to remove before it has a value. That works because onAct runs on a
      // click, after showError has returned.
      const remove = showError(
        <Notice
          actions={actions}
          onAct={(act) => {
            // The notice goes away before the act starts, so it is gone even if the act fails or
            // takes long.
            remove();
            withOrphanPromiseFor("act-on-misbehaving-extension")(act)();
          }}
        >
          {text}
        </Notice>,
        { id, timeout: 0 },
      );

      if (extension !== undefined) {
        di.inject(errorNoticesOfExtensionsInjectable).set(id, { extension, hide: remove });
      }
    }
  };

  // The events share one name and differ by action, so a new kind of report needs just another
  // action.
  const tell = (action: string, params: Readonly<Record<string, unknown>>) =>
    di.inject(tellTelemetryInjectionToken)({
      name: "misbehaving-extension",
      action,
      userInteraction: false,
      params,
    });

  return {
    found: (
      { packageJsonPath, packageJson, id }: Extension,
      misbehaviour: Misbehaviour,
      foundBy: Finder,
      steps: number,
    ) => {
      tell("found", { name: id, version: packageJson.version, misbehaviour, foundBy, steps });
      // A render failure gets a notice id of its own per extension, such as
      // "misbehaving-extension:a" for "a", so several can stand side by side. The other kinds
      // share the fixed id, because they explain why the window went down and take the place of
      // that notice.
      show(
        `The extension "${id}" ${misdeeds[misbehaviour]}, so Ostrel turned it off. It stays off until you let it try again or install it anew.`,
        misbehaviour === "render-failure" ? `misbehaving-extension:${id}` : notificationId,
        [
          // It may have changed the page itself, which goes on.
          { label: "Reload", act: di.inject(reloadAllWindowsInjectionToken) },
          {
            label: "Try again",
            // The store is looked up on the click, not when the notice appears. If no store has
            // the extension by then, nothing is tried.
            act: async () => (await findStore(packageJsonPath))?.tryAgain(packageJsonPath),
          },
        ],
        id,
      );
    },

    notFound: (details: { readonly suspects?: readonly string[]; readonly steps?: number }) => {
      // Sends how many suspects there were, not which. Without a list the count is undefined,
      // which differs from 0 for an empty one.
      tell("not-found", { suspects: details.suspects?.length, steps: details.steps });
      show(
        "The Ostrel window stopped working, and Ostrel could not find out whether an extension is to blame. If it happens again, safe mode starts Ostrel without extensions.",
        notificationId,
        [
          {
            label: "Restart in Safe Mode",
            act: () =>
              di.inject(requestRestartOfAppInSafeModeInjectionToken)({
                uiOrigin: "misbehaving-extensions",
              }),
          },
        ],
      );
    },

    // The held back extensions are sent as a number too, and the user sees nothing of a step.
    searchStep: ({ step, steps, heldBack }: Diagnosis, outcome: "survived" | "timed-out") =>
      tell("search-step", { step, steps, heldBack: heldBack.length, outcome }),
  };
});
