import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { appPathsChannel, appPathsStateInjectionToken } from "../state.ts";

export const appPathsStateInjectable = getInjectable({
  id: "app-paths-state",
  injectionToken: appPathsStateInjectionToken,
  instantiate: (di) => di.inject(requestFromChannelInjectionToken)(appPathsChannel),
});
