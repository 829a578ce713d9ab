/*
 * Registers nothing; other menu features name it as their dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";

export const applicationMenuFeature = getFeature({ id: "application-menu", register: () => {} });
