/*
 * Lets AI tools see how the main view's tabs are laid out, and select or close one of them. The
 * tab ids in the description are what the other two functions take. Those two check the id against
 * the open tabs right before they act, as the layout may have changed since it was described. The
 * description joins three sources: the groups, the tabs' types and the data of resource pages.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { kubernetesResourceKindTabDataReactiveInjectionToken } from "#resources/tabs/contracts.ts";
import {
  closeTabInjectionToken,
  mainViewItemForInjectionToken,
  mainViewTabGroupsInjectionToken,
  selectTabByIdInjectionToken,
  tabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { parseTabKindId } from "#workspace/tabs/contracts.ts";

/**
 * A tab as tools see it. `clusterId` and `resource` are there for tabs that show a kind of
 * resource in a cluster, and are otherwise left out.
 */
type Tab = {
  readonly tabId: string;
  readonly kind: string;
  readonly title?: string | undefined;
  readonly isSelected: boolean;
  readonly clusterId?: string | undefined;
  readonly resource?: string | undefined;
};

type Layout = {
  readonly groups: readonly { readonly isFocused: boolean; readonly tabs: readonly Tab[] }[];
};

export const describeTabLayoutFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<object, Layout>()("describe-tab-layout"),
  offeredIn: "every-conversation",
  description:
    "Tells which tabs the main view of Ostrel has open, side by side in groups, and which of them the user looks at.",
  inputDescription: "Nothing: an empty object.",
  outputDescription:
    "`groups`: the groups of tabs from left to right, each with `isFocused` (boolean, whether the user works in it) and `tabs`. Each tab has `tabId` (string, which other functions take), `kind` (string), `title` (string, where it is known), `isSelected` (boolean, whether it is in front in its group), and for a page of a cluster `clusterId` and `resource` (strings).",
  invoke: {
    consumptions: [
      kubernetesResourceKindTabDataReactiveInjectionToken,
      mainViewItemForInjectionToken,
      mainViewTabGroupsInjectionToken,
      tabsInjectionToken,
    ],
    // Reads the groups and the tabs once, so that all the tabs in one answer are described from
    // the same two lists.
    instantiate: (di) => () => async () => {
      const groups = (await di.inject(mainViewTabGroupsInjectionToken)()).get();
      const tabs = (await di.inject(tabsInjectionToken)()).get();

      const describe = (tabId: string, isSelected: boolean): Tab => {
        // A tab id that a group has but the list of tabs lacks doesn't fail: it goes on with a
        // fallback type.
        const type = tabs.find(({ id }) => id === tabId)?.type ?? "";
        const item = di.inject(mainViewItemForInjectionToken)(type).get();

        // The title that the item gives for this very tab wins over the item's general one, and
        // with neither it is undefined. The resource data is spread last, and spreading undefined
        // adds nothing.
        return {
          tabId,
          kind: parseTabKindId(type).kind,
          title: item?.getCurrentTitle?.(tabId) ?? item?.title,
          isSelected,
          ...di.inject(kubernetesResourceKindTabDataReactiveInjectionToken)(tabId).get(),
        };
      };

      // Selection is per group, so several tabs can have `isSelected` at once, one in front in
      // each group. The tab the user looks at is the selected one of the focused group.
      return {
        groups: groups.map(({ isFocused, tabIds, selectedTabId }) => ({
          isFocused,
          tabs: tabIds.map((tabId) => describe(tabId, tabId === selectedTabId)),
        })),
      };
    },
  },
});

/**
 * Shared by selecting and closing, so that both describe and check their input alike.
 */
const tabIdInput = {
  inputDescription: "`tabId` (string): the tab's, as describe-tab-layout gives it.",
  inputSchema: { required: ["tabId"], properties: { tabId: { type: "string" } } },
};

/**
 * Throws for a tab that isn't open, so a tool learns of a stale id instead of taking the call for
 * a success.
 */
const expectOpen = (tabs: readonly { readonly id: string }[], tabId: string) => {
  if (!tabs.some(({ id }) => id === tabId)) {
    throw new Error(`No tab of the id "${tabId}" is open; describe-tab-layout tells which are.`);
  }
};

export const selectTabFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly tabId: string }>()("select-tab"),
  offeredIn: "every-conversation",
  description: "Brings an open tab of Ostrel's main view to the front, for the user to see it.",
  ...tabIdInput,
  outputDescription: "Nothing. Resolves once the tab is in front; fails when it isn't open.",
  invoke: {
    consumptions: [selectTabByIdInjectionToken, tabsInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ tabId }) => {
        expectOpen((await di.inject(tabsInjectionToken)()).get(), tabId);
        // The inner await gets the function that selects, the outer one waits for the selection
        // itself. Without the outer one the call would resolve early and its failure would be
        // lost.
        await (await di.inject(selectTabByIdInjectionToken)())(tabId);
      },
  },
});

export const closeTabFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly tabId: string }>()("close-tab"),
  offeredIn: "every-conversation",
  description:
    "Closes a tab of Ostrel's main view. Use it for tabs that you have opened yourself, and for others only when the user asks for it.",
  ...tabIdInput,
  outputDescription: "Nothing. Resolves once the tab is closed; fails when it isn't open.",
  invoke: {
    consumptions: [closeTabInjectionToken, tabsInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ tabId }) => {
        // Also makes closing the same tab twice fail the second time, once the tab has left the
        // list.
        expectOpen((await di.inject(tabsInjectionToken)()).get(), tabId);
        await (await di.inject(closeTabInjectionToken)())(tabId);
      },
  },
});
