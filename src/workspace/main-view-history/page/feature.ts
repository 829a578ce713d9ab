import { getFeature } from "#core/container/features/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { historyFeature } from "#workspace/navigation/history/page/feature.ts";
import { recordFirstTab } from "./record-first-tab.ts";
import { recordSelectedTabInjectable } from "./record-selected-tab.ts";

/** Leads back also through the tabs that the user has looked at. */
export const mainViewTabHistoryFeature = getFeature({
  id: "main-view-tab-history",
  register: (di) => di.register(recordFirstTab, recordSelectedTabInjectable),
  dependencies: [historyFeature, mainViewFeature],
});
