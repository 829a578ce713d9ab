import { clusterAiChatFeature } from "#assistant/ask-ai-terminals/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import * as listEntry from "./list-entry.tsx";
import * as runAction from "./run-action.ts";

/** Lets users ask their AI tool about objects, for the features that say about which. */
export const askOrvexFeature = getFeature({
  id: "ask-orvex",
  register: (di) => registerInjectablesFromModules(di, [listEntry, runAction]),
  dependencies: [clusterAiChatFeature, dropDownMenuFeature, kubeObjectListLayoutFeature],
});
