/*
 * Defines the channels and the shapes of what windows and main exchange when one window speaks
 * with another. Pages use request channels to have something relayed, answered, followed or
 * published. In the other direction a single message channel carries envelopes, told apart by
 * their type. Ids link the parts of an exchange: a correlation id joins a request to its answer,
 * and an observation id joins a followed value to its updates and its end.
 */
import {
  type ComputedChannelArgument,
  getComputedChannel,
  getMessageChannel,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { type allWindows, isApplicationWindow, type WindowId } from "./contracts.ts";

// Windows speak with each other through main: they ask it, and it tells them by envelopes.

/** The answer to a request that went to another window. An error crosses as its message. */
export type WireResult =
  | { readonly isOk: true; readonly value: unknown }
  | { readonly isOk: false; readonly error: string };

export const wireOk = (value: unknown): WireResult => ({ isOk: true, value });

/**
 * Takes whatever was thrown. Of an error just the message is kept, without its name or stack, and
 * anything else is turned into a string.
 */
export const wireError = (failure: unknown): WireResult => ({
  isOk: false,
  error: isErrorObject(failure) ? failure.message : String(failure),
});

/**
 * For texts that people read: { kind: "logs", id: "7" } becomes sub-window "7" of kind "logs". To
 * compare windows or to key a map, use getWindowKey.
 */
export const describeWindowWire = (window: WindowId): string =>
  isApplicationWindow(window)
    ? "the application window"
    : `sub-window "${window.id}" of kind "${window.kind}"`;

/** Sent by a page as it starts. What main has for the window waits until then. */
export const pageStartedChannel = getRequestChannel<WindowId>("window-messaging-page-started");

/**
 * A message may go to all windows, since nothing comes back. A request, below, names exactly one
 * window, as it has one answer.
 */
export const relayMessageChannel = getRequestChannel<{
  readonly from: WindowId;
  readonly to: WindowId | typeof allWindows;
  readonly channelId: string;
  readonly message: unknown;
}>("window-messaging-relay-message");

/**
 * Has no correlation id. That first appears in the request envelope, so the asking page gets its
 * result simply as the response to this call.
 */
export const relayRequestChannel = getRequestChannel<
  {
    readonly from: WindowId;
    readonly to: WindowId;
    readonly channelId: string;
    readonly request: unknown;
  },
  WireResult
>("window-messaging-relay-request");

/**
 * Names no window, so the correlation id from the envelope has to be handed back unchanged to find
 * the request.
 */
export const answerRequestChannel = getRequestChannel<{
  readonly correlationId: string;
  readonly result: WireResult;
}>("window-messaging-answer-request");

/**
 * The window in "from" follows a value of the window in "of". The observation id comes with this
 * request, unlike the correlation id of a relayed request.
 */
export const observeChannel = getRequestChannel<{
  readonly from: WindowId;
  readonly of: WindowId;
  readonly channelId: string;
  readonly argument: ComputedChannelArgument;
  readonly observationId: string;
}>("window-messaging-observe");

export const unobserveChannel = getRequestChannel<{ readonly observationId: string }>(
  "window-messaging-unobserve",
);

/**
 * Carries a value under its observation id alone. The value envelope has the same two fields for
 * the way on to the follower.
 */
export const publishValueChannel = getRequestChannel<{
  readonly observationId: string;
  readonly value: unknown;
}>("window-messaging-publish-value");

export const isWindowOpenChannel = getRequestChannel<WindowId, boolean>(
  "window-messaging-is-window-open",
);

export const openWindowsChannel = getComputedChannel<readonly WindowId[]>(
  "window-messaging-open-windows",
);

/**
 * The envelopes name no receiver, since each goes to one window. Where "from" is present, it is
 * the window that sent, asked or began to follow.
 */
export type Envelope =
  | {
      readonly type: "message";
      readonly from: WindowId;
      readonly channelId: string;
      readonly message: unknown;
    }
  | {
      readonly type: "request";
      readonly from: WindowId;
      readonly channelId: string;
      readonly request: unknown;
      readonly correlationId: string;
    }
  | {
      readonly type: "observe";
      readonly from: WindowId;
      readonly channelId: string;
      readonly argument: ComputedChannelArgument;
      readonly observationId: string;
    }
  | { readonly type: "unobserve"; readonly observationId: string }
  | { readonly type: "value"; readonly observationId: string; readonly value: unknown }
  /** The window that was followed has gone. */
  | { readonly type: "observation-ended"; readonly observationId: string };

/** From main to one window. */
export const envelopeChannel = getMessageChannel<Envelope>("window-messaging-envelope");
