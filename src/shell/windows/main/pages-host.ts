/*
 * Tells the rest of the application under which host the pages are found, and holds the opening of
 * windows back until the desktop is ready.
 */
import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { whenReadyInjectable } from "#core/desktop-operations/main/contracts.ts";
import {
  hostHeaderBaseForInternalApisInjectionToken,
  ostrelProxyInitializationBarrierInjectionToken,
} from "#kube/internal-proxy/contracts.ts";

// The desktop shell serves the pages itself, from its start on.

export const hostOfPagesInjectable = provide(
  hostHeaderBaseForInternalApisInjectionToken,
  (di) => new URL(di.inject(desktopInjectionToken).origin).host,
);

/**
 * Awaited before a window asks for the address of its content.
 */
export const servingOfPagesInjectable = provide(
  ostrelProxyInitializationBarrierInjectionToken,
  (di) => di.inject(whenReadyInjectable),
);
