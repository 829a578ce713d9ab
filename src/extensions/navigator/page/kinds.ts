/*
 * Declares the branch that extensions form in the navigator: a root item, below it a folder and
 * two commands, and in the folder the installed extensions. The parent kind of each declaration
 * builds the tree, and the ids of the ancestors come before an item's own in the arguments of its
 * functions. The lists are computed, so they follow the observables that they read. Drawing is
 * left to the row components.
 */
import { computed } from "mobx";
import { rootNavigatorItemKind } from "#catalog/navigator/contracts.ts";
import {
  getNavigatorItemKindInjectableBunch2,
  noNavigatorItemActivation,
} from "#catalog/navigator-items/declaring/contracts.ts";
import { installedExtensionRecordsInjectionToken } from "#extensions/installed/contracts.ts";
import { extensionsNavigatorActionsInjectable } from "./actions.ts";
import {
  extensionsCommandKind,
  extensionsGroupKind,
  extensionsKind,
  type InstalledExtensionItem,
  installedExtensionKind,
} from "./kind-names.ts";
import {
  ExtensionsCommandRow,
  ExtensionsGroupRow,
  ExtensionsRow,
  InstalledExtensionRow,
  installedExtensionsOfNavigatorInjectable,
  uiOrigin,
} from "./rows.tsx";

export const extensionsInNavigator = getNavigatorItemKindInjectableBunch2({
  kind: extensionsKind,
  parentKind: rootNavigatorItemKind,
  description: "Extensions, at the top, with all that is about them.",
  items: {
    instantiate: () => async () => computed(() => [{ id: "extensions", name: "Extensions" }]),
  },
  activate: noNavigatorItemActivation,
  Component: ExtensionsRow,
});

export const extensionsGroupsInNavigator = getNavigatorItemKindInjectableBunch2({
  kind: extensionsGroupKind,
  parentKind: extensionsKind,
  description: "A folder of extensions: that of the installed ones.",
  items: {
    instantiate: () => async (_extensions: string) =>
      computed(() => [{ id: "installed", name: "Installed" }]),
  },
  activate: noNavigatorItemActivation,
  Component: ExtensionsGroupRow,
});

export const extensionsCommandsInNavigator = getNavigatorItemKindInjectableBunch2({
  kind: extensionsCommandKind,
  parentKind: extensionsKind,
  description: "Something to do about extensions, such as looking for more.",
  items: {
    // Both commands stay in the list, and isVisible tells whether their action exists. The actions
    // are read inside the computed, so that visibility is worked out again with it: with
    // openBrowse alone, only the marketplace command shows.
    instantiate: (di) => {
      const getActions = di.inject(extensionsNavigatorActionsInjectable);

      return async (_extensions: string) =>
        computed(() => [
          { id: "browse", name: "Browse Marketplace", isVisible: Boolean(getActions().openBrowse) },
          {
            id: "create",
            name: "Create extension",
            isVisible: Boolean(getActions().openScaffoldDialog),
          },
        ]);
    },
  },
  activate: {
    instantiate: (di) => () => {
      const { openBrowse, openScaffoldDialog } = di.inject(extensionsNavigatorActionsInjectable)();

      // Whatever isn't "create" browses, so a third command would need a case of its own here. A
      // missing action makes the activation do nothing.
      return (_extensions, command) =>
        command === "create" ? openScaffoldDialog?.(uiOrigin) : openBrowse?.(uiOrigin);
    },
  },
  Component: ExtensionsCommandRow,
});

/**
 * Stands in for an empty list. The missing record is what the row component goes by to draw it as
 * a plain remark.
 */
const nothingInstalled: InstalledExtensionItem = {
  id: "none",
  name: "None yet. Find some in the marketplace",
};

export const installedExtensionsInNavigator = getNavigatorItemKindInjectableBunch2({
  kind: installedExtensionKind,
  parentKind: extensionsGroupKind,
  description: "An installed extension, wherever it came from.",
  items: {
    consumptions: [installedExtensionRecordsInjectionToken],
    instantiate: (di) => async (_extensions: string, _group: string) => {
      // The wait is for the list itself. The computed below then reads it anew on changes, so the
      // first installed extension replaces the remark, and removing the last one brings it back.
      const records = await di.inject(installedExtensionsOfNavigatorInjectable)();

      return computed(() =>
        records.get().length === 0
          ? [nothingInstalled]
          : records
              .get()
              .map((record) => ({ id: record.id, name: record.title ?? record.name, record })),
      );
    },
  },
  activate: {
    instantiate: (di) => () => {
      const { openBrowse } = di.inject(extensionsNavigatorActionsInjectable)();
      const getRecords = di.inject(installedExtensionsOfNavigatorInjectable);

      return async (_extensions, _group, id) => {
        // The record is looked up at the time of activation, so one that has gone since isn't
        // used. The remark's id, "none", finds no record either, and so leads to the marketplace.
        const record = (await getRecords()).get().find((other) => other.id === id);

        return record ? record.openDetails(uiOrigin) : openBrowse?.(uiOrigin);
      };
    },
  },
  Component: InstalledExtensionRow,
});
