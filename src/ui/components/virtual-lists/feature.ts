/*
 * Makes the virtualizer hook injectable by registering its provider when the feature is set up.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { useVirtualizerInjectable } from "./use-virtualizer.ts";

export const virtualListsFeature = getFeature({
  id: "virtual-lists",
  register: (di) => di.register(useVirtualizerInjectable),
});
