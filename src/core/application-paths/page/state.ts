/*
 * Fills the same token as main does, but from the channel, so the shared folder definitions work
 * unchanged here.
 */
import { provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { appPathsChannel, appPathsStateInjectionToken } from "../state.ts";

export const appPathsStateInjectable = provide(appPathsStateInjectionToken, (di) =>
  di.inject(requestFromChannelInjectionToken)(appPathsChannel),
);
