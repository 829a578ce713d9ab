/*
 * Opens the survey frame and sends commands to it. Callers go through invokeRefinerInjectable,
 * which injects the raw sender at the first command and with that opens the frame.
 */
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { openStrangersFrameInjectionToken } from "#shell/strangers-frames/contracts.ts";
import type { SurveyCommand } from "../commands.ts";

/** What the survey service knows of a user. */
type SurveyUser = {
  /**
   * Undefined if the service answered without an id, and "unknown" if asking for it failed.
   */
  readonly id: string | undefined;
  readonly appVersion: string;
  readonly cutoffDialog: true;
  readonly username: string | undefined;
  readonly email: string | undefined;
};

/** Loads the service's script when it is first needed. Nothing in a build without the service. */
export const rawInvokeRefinerInjectable = make("raw-invoke-refiner", (di) => {
  const projectId = di.inject(buildSettingInjectionToken, "OSTREL_SURVEY_PROJECT_ID");

  // Both settings are needed. With either missing no frame is opened, and invokeRefinerInjectable
  // quietly drops its commands.
  if (!projectId || !di.inject(buildSettingInjectionToken, "OSTREL_SURVEY_SCRIPT_ADDRESS")) {
    return undefined;
  }

  const frame = di.inject(openStrangersFrameInjectionToken)("surveys");
  const post = (message: SurveyCommand) => frame.post(message);
  // Sent right after opening, so that the project is set ahead of the command that caused the
  // frame to open.
  post({ command: "setProject", args: [projectId] });

  return post;
});

export const invokeRefinerInjectable = make(
  "invoke-refiner",
  (di) =>
    (command: SurveyCommand["command"], ...args: readonly unknown[]) =>
      di.inject(rawInvokeRefinerInjectable)?.({ command, args }),
);

export const identifyRefinerUserInjectable = make(
  "identify-refiner-user",
  (di) => (user: SurveyUser) => di.inject(invokeRefinerInjectable)("identifyUser", user),
);
