import type { PortForwards, PortForwardTarget } from "../contracts.ts";

/** Tells that a forward did not start, and what is known of why. */
export const describeFailedStart = (
  store: PortForwards,
  target: PortForwardTarget & { readonly forwardPort?: number },
): string => {
  const { kind, name, forwardPort } = target;
  const port = forwardPort ? `the local port ${forwardPort}` : "the local port";
  const reason = store.getFailure(target)?.replace(/^Failed to forward port .+?: /, "");

  return [
    `Error occurred starting port-forward, ${port} may not be available or the ${kind} ${name} may not be reachable`,
    ...(reason ? [reason] : []),
  ].join(". ");
};
