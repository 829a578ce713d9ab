import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  enlistRequestChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "./contracts.ts";

/** A process that nobody hears and that hears nobody. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(sendMessageToChannelInjectionToken, () => () => {}),
    registerDefaultTestDouble(
      requestFromChannelInjectionToken,
      () => async () => undefined as never,
    ),
    registerDefaultTestDouble(enlistMessageChannelListenerInjectionToken, () => () => () => {}),
    registerDefaultTestDouble(enlistRequestChannelListenerInjectionToken, () => () => () => {}),
  ],
});
