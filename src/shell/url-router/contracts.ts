import { getInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";

/** The parameters of an address: "ostrel://app/open/pods/web?tab=logs" for the route "/open/:kind". */
type AddressParts = {
  /** What the route's pattern names: `{ kind: "pods" }`. */
  readonly pathname: Readonly<Record<string, string | undefined>>;
  /** `{ tab: "logs" }` */
  readonly search: Readonly<Record<string, string>>;
  /** What the path has beyond the route: "/web". */
  readonly tail?: string;
};

export type RouteHandler = (address: AddressParts) => void;

/**
 * Opens the addresses of our own scheme. Each process has its routes, and each of them acts on the one
 * that fits the address best. Add them before the application has loaded, so that no address comes
 * too early:
 *
 *     di.inject(ostrelProtocolRouterInjectionToken).addInternalHandler(
 *       "/open/extension",
 *       ({ search }) => openExtension(search["name"]),
 *     );
 */
export type OstrelProtocolRouter = {
  /** Takes the place of an earlier handler of the pattern. */
  readonly addInternalHandler: (pattern: string, handler: RouteHandler) => OstrelProtocolRouter;
  readonly removeInternalHandler: (pattern: string) => void;
};

/** Main's router, or that of the application window. Other windows have none. */
export const ostrelProtocolRouterInjectionToken = getInjectionToken<OstrelProtocolRouter>({
  id: "ostrel-protocol-router",
});

/** Whether a process had a route for an address. */
export type RouteAttempt = "matched" | "missing";

/** Hands every address that main has routed to the application window. */
export const ostrelProtocolInternalChannel = getMessageChannel<{
  readonly rawUrl: string;
  readonly attempt: RouteAttempt;
}>("ostrel-protocol-internal");

/** Tells of addresses that can't be routed. */
export const ostrelProtocolInvalidChannel = getMessageChannel<{
  readonly rawUrl: string;
  readonly error: string;
}>("ostrel-protocol-invalid");
