import type { PortForwardRecord } from "../contracts.ts";

const notFound = /not ?found/i;

/** Whether the pod will never run again. One that was evicted may still be listed. */
export const isGone = (errors: string): boolean =>
  notFound.test(errors) || /current status=(?:failed|succeeded)/i.test(errors);

/** What kubectl writes, and what the user can make of it. */
const explanations: readonly (readonly [RegExp, (forward: PortForwardRecord) => string])[] = [
  [
    /unable to listen on|address already in use/i,
    ({ forwardPort }) =>
      forwardPort
        ? `Another program uses port ${forwardPort} on this computer.`
        : "Another program uses the port that was chosen. Try again.",
  ],
  [
    /connection refused/i,
    ({ kind, name, port }) => `Nothing answers on port ${port} of the ${kind} "${name}".`,
  ],
  [
    /does not have a (?:named|service) port/i,
    ({ kind, name, port }) => `The ${kind} "${name}" has no port ${port}.`,
  ],
  [
    /timed out waiting for the condition|pod is not running/i,
    ({ kind, name }) =>
      kind === "service"
        ? `No pod runs behind the service "${name}".`
        : `The pod "${name}" is not running.`,
  ],
  [notFound, ({ kind, name }) => `The cluster has no ${kind} "${name}".`],
];

/** Says why kubectl does not forward a port. */
export const explainFailure = (errors: string, forward: PortForwardRecord): string =>
  explanations.find(([sign]) => sign.test(errors))?.[1](forward) ??
  (errors.replace(/^error: /i, "").trim() || "kubectl did not answer in time.");
