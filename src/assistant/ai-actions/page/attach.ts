/*
 * Puts together all that a kind needs for its objects to be asked about: the visible entries, and
 * the actions that these entries offer. The two meet only through injection tokens, keyed by the
 * table of the list on one side and by the API base of the kind on the other. An entry without
 * actions shows nothing, so both bunches register the two together.
 */
import { getInjectableBunch, type InjectableBunch } from "#core/container/bunch.ts";
import { getListIdOfKind } from "#resources/lists/page/kind-list.tsx";
import { tableId } from "#ui/components/table/contracts.ts";
import { analysisActions } from "../analysis.ts";
import {
  getAskOrvexItemListToolbarItemBunch,
  getListAiActionInjectable,
  getSummarizeNonWorkloadActionForItemListBunch,
} from "./list-entry.tsx";
import {
  getAskOrvexKubeObjectMenuContextMenuItemBunch,
  getAskOrvexKubeObjectMenuToolbarItemBunch,
  getObjectAiActionInjectable,
  getSummarizeNonWorkloadActionForKubeObjectMenuBunch,
  type KindOfObjects,
} from "./menu-entries.ts";

/**
 * Actions and toolbar entry of a list must be registered under the same table id, so both take it
 * from here.
 */
const getListId = ({ kindClass }: KindOfObjects) => tableId(getListIdOfKind(kindClass));

/**
 * Should be registered once for a kind, as the ids hold only the kind or its table.
 */
const getEntriesBunch = (declared: KindOfObjects) =>
  getInjectableBunch({
    list: getAskOrvexItemListToolbarItemBunch(getListId(declared)),
    toolbar: getAskOrvexKubeObjectMenuToolbarItemBunch(declared),
    contextMenu: getAskOrvexKubeObjectMenuContextMenuItemBunch(declared),
  });

/** Lets users have the objects of a kind summarized. */
export const getSummaryBunch = (declared: KindOfObjects): InjectableBunch =>
  getInjectableBunch([
    getEntriesBunch(declared),
    getSummarizeNonWorkloadActionForItemListBunch(getListId(declared)),
    getSummarizeNonWorkloadActionForKubeObjectMenuBunch(declared),
  ]);

/** Lets users have analyzed what runs, and what it leaves behind. */
export const getAnalysisBunch = (declared: KindOfObjects): InjectableBunch =>
  getInjectableBunch([
    getEntriesBunch(declared),
    ...analysisActions.flatMap((action) => [
      getListAiActionInjectable(getListId(declared), action),
      getObjectAiActionInjectable(declared, action),
    ]),
  ]);
