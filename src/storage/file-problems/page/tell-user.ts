/*
 * Follows main's list of file problems and keeps the notifications in step with it. Each change is
 * compared with the map of what was shown: outdated notifications are closed first, then those
 * that are missing are opened.
 */
import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { fileProblemsChannel } from "../contracts.ts";

const none: readonly (readonly [string, string])[] = [];

/** Shows each problem for as long as it is there, or until the user closes it. */
export const tellOfFileProblems = getInstantInjectableBunch({
  id: "tell-of-file-problems",
  windows: ["application"],
  run: {
    consumptions: [followComputedChannelInjectionToken, showErrorNotificationInjectionToken],
    instantiate: (di) => () => () => {
      const show = di.injectMaybe(showErrorNotificationInjectionToken)();
      const follow = di.inject(followComputedChannelInjectionToken)();
      const problems = follow({ channel: fileProblemsChannel, pendingValue: none })();
      const shown = new Map<string, { readonly problem: string; readonly close: () => void }>();

      return reaction(
        () => problems.get(),
        (current) => {
          const currentByPath = new Map(current);

          // Runs before the loop below, which skips paths that are still in `shown`. If a path's
          // problem turns from "A" to "B", "A" is closed and forgotten here, and "B" is shown
          // there.
          for (const [path, { problem, close }] of shown) {
            if (currentByPath.get(path) !== problem) {
              shown.delete(path);
              close();
            }
          }

          for (const [path, problem] of current) {
            // An entry stays after the user closes its notification, so the same problem isn't
            // shown again until it has gone or changed.
            if (!shown.has(path) && show) {
              const close = show(problem, { id: `file-problem ${path}`, timeout: 0 });
              shown.set(path, { problem, close });
            }
          }
        },
        { fireImmediately: true },
      );
    },
  },
});
