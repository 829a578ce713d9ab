/*
 * Provides the dock tab in which users write new objects, the ways to open it, and the picker that
 * fills it with a template. Opening a tab makes an id, stores the starting text under it and then
 * pushes the tab to the cluster's dock. The tab component later finds that text through the same
 * dock and tab ids, and edits and saves it through createResourceTabData. The menu item opens a
 * tab without options, which starts empty.
 */
import { observer } from "mobx-react";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { AddIcon } from "#ui/components/icons/named-icons.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import {
  clusterScopedDockIdInjectionToken,
  type DockTabProps,
  dockNewTabMenuKind,
  pushTabInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import { EditorTab } from "#workspace/editor-panels/contracts.ts";
import { computeUniqueTitle } from "#workspace/main-view/contracts.ts";
import { showCreateResourceTabInjectionToken } from "../contracts.ts";
import { ostrelCreateResourceTemplatesInjectable } from "./built-in-templates.ts";
import { createResourceTabData, createResourceTabType } from "./tab-data.ts";
import { userCreateResourceTemplatesInjectable } from "./user-templates.ts";

/**
 * Choosing an option passes its text on, and the picker itself keeps no choice.
 */
const TemplatePicker = observer(({ onChoose }: { readonly onChoose: (text: string) => void }) => {
  const builtIn = useInject(ostrelCreateResourceTemplatesInjectable);
  // This is a computed value, so reading it inside the observer renders the picker again when the
  // user's template files change.
  const own = useInject(userCreateResourceTemplatesInjectable).get();

  // The value is always null, so the placeholder stays and the same template can be chosen twice
  // in a row, for instance to start over. The user's own groups come before the built-in one.
  return (
    <ToolbarSelect
      id="create-resource-resource-templates-input"
      placeholder="Select Template ..."
      className="TemplatePicker"
      menuPlacement="top"
      value={null}
      options={[...own, builtIn]}
      onChange={(option) => option && onChoose(option.value)}
    />
  );
});

/**
 * The data is found by the tab, so each tab has its own draft, error and save.
 */
const CreateResource = observer((tab: DockTabProps) => {
  const { draft, error, setText, startWith, setError, save } = useInject(
    createResourceTabData.data,
    tab,
  );

  // While the draft is loading the editor gets undefined rather than an empty text, which keeps
  // "not known yet" apart from "nothing written". Templates go through startWith, not setText, so
  // an untouched template doesn't count as unsaved work.
  return (
    <EditorTab
      tab={tab}
      value={draft.isLoaded.get() ? (draft.text.get() ?? "") : undefined}
      onChange={setText}
      onError={setError}
      error={error.get()}
      save={save}
      savingMessage="Applying..."
      choices={<TemplatePicker onChoose={startWith} />}
    />
  );
});

export const createResourceTabStylesheet = asStylesheet({
  id: "workspace/create-resource",
  css: ".TemplatePicker { width: 280px }",
});

export const createResourceTab = getDockTabInjectableBunch({
  type: createResourceTabType,
  // The same icon stands for the tab and for its menu item.
  Icon: () => <AddIcon $size="m" />,
  Component: CreateResource,
});

/**
 * Keyed by the cluster id, so each cluster gets its own function, which is reused when it is
 * injected again.
 */
export const showCreateResourceTabInjectable = getInjectable({
  id: "show-create-resource-tab",
  injectionToken: showCreateResourceTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate:
    (di, clusterId) =>
    async ({ startingTemplate, text } = {}) => {
      const dockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
      const tabs = await di.inject(tabsInjectionToken, dockId);
      // The id is made here, not by the dock, because the text has to be stored under it before
      // the tab exists.
      const tab = { dockId, tabId: di.inject(getRandomIdInjectionToken)() };
      const { options } = await di.inject(ostrelCreateResourceTemplatesInjectable);
      // The kind is compared with the label, not the file name, so "DaemonSet" is found. An
      // unknown or absent kind gives undefined and leads to an empty text.
      const template = options.find(({ label }) => label === startingTemplate);

      // The text goes in before the tab is pushed, so the tab has its content when it first
      // renders. A given text wins over a template, and since ?? only skips null and undefined, an
      // empty text wins too.
      di.inject(createResourceTabData.data, tab).startWith(text ?? template?.value ?? "");
      // The id must be tab.tabId, or the new tab would not find the text stored above. The title
      // is computed against the titles that the dock's tabs have at this moment.
      (await di.inject(pushTabInjectionToken, dockId))({
        id: tab.tabId,
        type: createResourceTabType,
        title: computeUniqueTitle(
          "Create resource",
          tabs.get().map(({ title }) => title),
        ),
      });

      return tab;
    },
});

export const createResourceMenuItem = getDropDownMenuItemInjectableBunch({
  id: "create-resource-dock-menu-item",
  kind: dockNewTabMenuKind,
  orderNumber: 20,
  // The menu passes the cluster it was opened for, and that picks the function for the right dock.
  Component: ({ data: { clusterId } }) => {
    const showTab = useInject(showCreateResourceTabInjectionToken, clusterId);

    return (
      <DropDownMenuAction Icon={AddIcon} $onClick={() => showTab()}>
        Create resource
      </DropDownMenuAction>
    );
  },
});
