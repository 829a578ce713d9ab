/*
 * Exposes the promise that the setup resolves, both to main's own code and over the channel. A
 * request that arrives before the paths are settled is answered once they are.
 */
import { provide } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { appPathsChannel, appPathsStateInjectionToken } from "../state.ts";
import { appPathsResolversInjectable } from "./contracts.ts";

export const appPathsStateInjectable = provide(
  appPathsStateInjectionToken,
  (di) => di.inject(appPathsResolversInjectable).promise,
);

export const appPathsRequestChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: appPathsChannel,
  isAskedAtStart: true,
  getHandler: (di) => () => di.inject(appPathsStateInjectionToken),
});
