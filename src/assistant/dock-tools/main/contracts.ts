import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MessageChannel } from "#core/messaging/contracts.ts";
import type { DockToolAction } from "../contracts.ts";

/** Sends requests about clusters to the application window, which alone acts on them. */
export const getActionOfApplicationWindowInjectionToken = getServiceInjectionToken<
  <Request extends { readonly clusterId: string }>(
    channel: MessageChannel<Request>,
  ) => DockToolAction<Request>
>("get-action-of-application-window");
