import { openClusterTabsFeature } from "#catalog/clusters/open-tabs/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import * as kubeResourceLink from "./kube-resource-link.tsx";
import * as linkDirective from "./link-directive.ts";

/** Lets assistants write links to what is in the application. */
export const aiLinksInResponsesFeature = getFeature({
  id: "ai-links-in-responses",
  register: (di) => registerInjectablesFromModules(di, [linkDirective]),
  dependencies: [markdownFeature],
});

/** Lets links to Kubernetes objects in answers open the objects' details. */
export const aiKubeResourceLinksFeature = getFeature({
  id: "ai-kube-resource-links",
  register: (di) => registerInjectablesFromModules(di, [kubeResourceLink]),
  dependencies: [aiLinksInResponsesFeature, openClusterTabsFeature, kubeObjectDetailsPanelFeature],
});
