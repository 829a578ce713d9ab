import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  ostrelProxyCertificateChannel,
  ostrelProxyCertificateInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "../contracts.ts";

/** Programs don't find names below "localhost". */
export const serverAddressInjectable = provide(
  serverAddressForInternalApisInjectionToken,
  (di) => `https://127.0.0.1:${new URL(di.inject(desktopInjectionToken).origin).port}`,
);

export const certificateInjectable = provide(
  ostrelProxyCertificateInjectionToken,
  async (di) => di.inject(desktopInjectionToken).certificate,
);

export const tellCertificateInjectable = getRequestChannelListenerInjectable({
  channel: ostrelProxyCertificateChannel,
  getHandler: (di) => () => di.inject(ostrelProxyCertificateInjectionToken),
});
