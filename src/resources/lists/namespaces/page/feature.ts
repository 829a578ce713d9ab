/*
 * Registers the injectables that offer and change the selected namespaces, and depends on the
 * features of the select, the toolbar and the namespace selection that these and the components
 * beside them build on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import * as namespaceSelection from "./namespace-selection.ts";

/** Selects among the namespaces of a cluster. */
export const namespaceSelectorFeature = getFeature({
  id: "namespace-selector-feature",
  register: (di) => registerInjectablesFromModules(di, [namespaceSelection]),
  dependencies: [selectFeature, selectingNamespacesFeature, toolbarFeature],
});
