import { getFeature } from "#core/container/features/feature.ts";

/** Starts programs. */
export const execFeature = getFeature({ id: "exec-feature", register: () => {} });

/** Finds ports, and waits for them. */
export const portsFeature = getFeature({ id: "ports", register: () => {} });
