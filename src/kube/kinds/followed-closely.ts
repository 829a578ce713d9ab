import type { KubeObjectStoreOptions } from "#kube/stores/base-store.ts";

/** The options of a store whose user waits for what controllers do. */
export const followedClosely: KubeObjectStoreOptions = { watchEventsUpdaterDelay: 250 };
