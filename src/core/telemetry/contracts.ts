import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, getMessageChannelToMain } from "#core/messaging/contracts.ts";
import type { Decorator } from "#core/utilities/functions/decorators.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** Something that happened, as the makers of the application count it. */
export type TelemetryEvent = {
  readonly name: string;
  readonly action: string;
  /** Whether the user did it, rather than the application. */
  readonly userInteraction: boolean;
  readonly params?: Readonly<Record<string, unknown>>;
};

/** Sends an event while the user allows telemetry. Nobody waits for the sending. */
export const sendTelemetryEventInjectionToken = getInjectionToken2<
  () => MaybePromise<(event: TelemetryEvent) => unknown>
>({ id: "send-telemetry-event", cardinality: "zero-or-one" })();

/** Sends what is left as the application closes, and resolves once it has, or after 2 seconds. Only in main. */
export const sendRemainingTelemetryInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "send-remaining-telemetry",
);

/** Sends an event where there is somebody to send it. Nobody waits for that. */
export const tellTelemetryInjectionToken =
  getServiceInjectionToken<(event: TelemetryEvent) => void>("tell-telemetry");

/** Windows hand every event to main, which alone decides whether it leaves the machine. */
export const telemetryChannel = getMessageChannelToMain<TelemetryEvent>("telemetry-channel");

/** Tells all windows of each event that has left the machine. */
export const telemetryBroadcastChannel = getMessageChannel<TelemetryEvent>("telemetry-broadcast");

// The user's decision

/** Answers once the setting has loaded, and fails when it can't be. */
export const isTelemetryEnabledInjectionToken =
  getServiceInjectionToken<() => Promise<boolean>>("is-telemetry-enabled");

/** Off while the setting is not known. */
export const isTelemetryEnabledReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("is-telemetry-enabled-reactive");

export const telemetrySettingIsKnownInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("telemetry-setting-is-known");

export const setTelemetryEnabledInjectionToken =
  getServiceInjectionToken<Promise<(isEnabled: boolean) => void>>("set-telemetry-enabled");

// Errors

/** Sends an event about an error. With `once`, an equal event is not sent again by this process. */
export const sendErrorTelemetryEventInjectionToken = getInjectionToken2<
  () => (
    error: unknown,
    event: TelemetryEvent,
    options?: { readonly once?: boolean },
  ) => Promise<void>
>({ id: "send-error-telemetry-event", cardinality: "zero-or-one" })();

/** Tells where an error comes from, as further params of its event. Nothing when it can't. */
export const attributionOfErrorInjectionToken = getInjectionToken2<
  () => (error: unknown) => Promise<Readonly<Record<string, unknown>> | undefined>
>({ id: "attribution-of-error", cardinality: "zero-or-many" })();

// Events of what functions do. The event is made from the outcome, and there is none where nothing is made.

export type GetTelemetryEvent = (
  outcome: never,
  args: readonly never[],
) => TelemetryEvent | false | null | undefined;

type MakeTelemetryDecorator = (options: {
  /** Given the outcome or error, and the list of arguments. */
  readonly getTelemetryEvent: GetTelemetryEvent;
}) => Promise<Decorator>;

/**
 * Sends an event for what a function gives:
 *
 *     const withTelemetry = await di.inject(withTelemetryForInjectionToken)({
 *       getTelemetryEvent: (release: Release) => ({ name: "helm", action: "install", … }),
 *     });
 *     const install = withTelemetry(installRelease);
 */
export const withTelemetryForInjectionToken =
  getServiceInjectionToken<MakeTelemetryDecorator>("with-telemetry-for");

/** The same for what a function throws. */
export const withTelemetryForErrorInjectionToken = getServiceInjectionToken<MakeTelemetryDecorator>(
  "with-telemetry-for-error",
);

export type WithResultTelemetry = (
  event: Omit<TelemetryEvent, "params">,
) => <Arguments extends readonly unknown[], Outcome extends Result<unknown, unknown>>(
  toBeDecorated: (...args: Arguments) => Promise<Outcome>,
) => (...args: Arguments) => Promise<Outcome>;

/** Tells of Results: the action ends in "-success" or "-error". */
export const withAsyncResultTelemetryInjectionToken = getServiceInjectionToken<
  Promise<WithResultTelemetry>
>("with-async-result-telemetry");

/** Asked for an event right after the start, and then every day. */
export const dailyTelemetryEventInjectionToken = getInjectionToken2<
  () => MaybePromise<() => TelemetryEvent>
>({ id: "daily-telemetry-event-injection-token", cardinality: "zero-or-many" })();
