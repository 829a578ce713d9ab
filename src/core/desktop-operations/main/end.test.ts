/*
 * Runs the closing of the application with a quit step that throws at once and a slow closing step
 * that fails after its work. One array takes both the logged errors and the mark of the slow step,
 * so its order shows that the second stage ran after the first had failed.
 */
import { setTimeout } from "node:timers/promises";
import { expect, it } from "vitest";
import {
  onClosingOfApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { applicationFeatureForElectronMain } from "#core/processes/main/feature.ts";
import { closeWithShellInjectable } from "./end.ts";
import { electronMainFeature } from "./feature.ts";

it("says in the log what failed on quitting, and waits for what is being written", async () => {
  const events: unknown[] = [];
  const di = createContainer("main");
  registerFeature(di, electronMainFeature, applicationFeatureForElectronMain);
  // Only the error is kept, so the events hold the thrown strings without the log messages.
  di.override(logErrorInjectionToken, () => (_message, error) => void events.push(error));
  di.register(
    getInjectable({
      id: "remove-tray-icon",
      injectionToken: onQuitOfBackEndInjectionToken,
      instantiate: () => ({
        run: () => {
          throw "no tray";
        },
      }),
    }),
    getInjectable({
      id: "write-settings",
      injectionToken: onClosingOfApplicationInjectionToken,
      instantiate: () => ({
        run: async () => {
          // Without this delay, "written" could turn up even if nobody waited for the step.
          await setTimeout(20);
          events.push("written");
          throw "no space left";
        },
      }),
    }),
  );

  // The shell's promise has resolved, so the code is 0, and the two failures leave it so.
  expect(await di.inject(closeWithShellInjectable)(Promise.resolve())).toBe(0);
  expect(events).toEqual(["no tray", "written", "no space left"]);
});
