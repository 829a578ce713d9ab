import { getFeature } from "#core/container/features/feature.ts";

export const persistedStateFeature = getFeature({ id: "persisted-state", register: () => {} });
