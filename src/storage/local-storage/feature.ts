import { getFeature } from "#core/container/features/feature.ts";

export const localStorageFeature = getFeature({ id: "local-storage", register: () => {} });
