/*
 * Tells a window where the internal APIs are: the host comes from the page's own location, the
 * server address takes its port from that host, and the certificate is requested over a channel.
 */
import { getInjectable, provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  hostHeaderBaseForInternalApisInjectionToken,
  ostrelProxyCertificateChannel,
  ostrelProxyCertificateInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "../contracts.ts";

// The proxy serves the window's page, too.

export const hostHeaderBaseInjectable = getInjectable({
  id: "host-header-base-for-internal-apis",
  injectionToken: hostHeaderBaseForInternalApisInjectionToken,
  causesSideEffects: true,
  instantiate: () => location.host,
});

export const serverAddressInjectable = provide(
  serverAddressForInternalApisInjectionToken,
  (di) =>
    `https://127.0.0.1:${new URL(`https://${di.inject(hostHeaderBaseForInternalApisInjectionToken)}`).port}`,
);

export const certificateInjectable = provide(ostrelProxyCertificateInjectionToken, (di) =>
  di.inject(requestFromChannelInjectionToken)(ostrelProxyCertificateChannel),
);
