import { sum, sumBy } from "es-toolkit";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, isNumber, isString } from "#core/utilities/values/guards.ts";
import type { MainViewTabArrangement } from "./contracts.ts";

// What the main view keeps of its tabs, and how that changes. Everything here is plain data, and no change
// touches what was there before.

export type KeptTab = {
  readonly id: string;
  readonly type: string;
  readonly kindTabId?: string | undefined;
};

export type KeptGroup = {
  readonly id: string;
  readonly tabs: readonly KeptTab[];
  readonly selectedTabId?: string | undefined;
  readonly ephemeralTabId?: string | undefined;
  /** What was selected here, the latest last, each tab once. */
  readonly selectedTabHistory: readonly string[];
  /** Its part of the whole width. */
  readonly width: number;
};

/** The groups stand from left to right. There is always one. */
export type TabLayout = {
  readonly groups: readonly KeptGroup[];
  readonly focusedGroupId: string;
};

const getEmptyGroup = (id: string, width = 1): KeptGroup => ({
  id,
  tabs: [],
  selectedTabHistory: [],
  width,
});

export const emptyLayout: TabLayout = {
  groups: [getEmptyGroup("first")],
  focusedGroupId: "first",
};

export const getFocusedGroup = ({ groups, focusedGroupId }: TabLayout): KeptGroup =>
  groups.find(({ id }) => id === focusedGroupId) ?? (groups[0] as KeptGroup);

export const findGroupOf = ({ groups }: TabLayout, tabId: string): KeptGroup | undefined =>
  groups.find(({ tabs }) => tabs.some(({ id }) => id === tabId));

/** Lets a group name only tabs that it has. In the place of a selected one that is gone it selects another. */
const settleGroup = (group: KeptGroup): KeptGroup => {
  const has = (tabId: string | undefined) => group.tabs.some(({ id }) => id === tabId);
  const history = group.selectedTabHistory.filter(has);
  const selectedTabId =
    group.selectedTabId === undefined || has(group.selectedTabId)
      ? group.selectedTabId
      : (history.at(-1) ?? group.tabs.at(-1)?.id);

  return {
    ...group,
    selectedTabId,
    ephemeralTabId: has(group.ephemeralTabId) ? group.ephemeralTabId : undefined,
    selectedTabHistory: selectedTabId
      ? [...history.filter((id) => id !== selectedTabId), selectedTabId]
      : history,
  };
};

const settle = ({ groups, focusedGroupId }: TabLayout): TabLayout => {
  const wholeWidth = sumBy(groups, ({ width }) => width);
  const settled =
    groups.length > 0
      ? groups.map((group) => settleGroup({ ...group, width: group.width / wholeWidth }))
      : emptyLayout.groups;

  return {
    groups: settled,
    focusedGroupId: settled.some(({ id }) => id === focusedGroupId)
      ? focusedGroupId
      : (settled[0] as KeptGroup).id,
  };
};

export const isKeptTab = (kept: unknown): kept is KeptTab =>
  isObject(kept) && hasStringProperty(kept, "id") && hasStringProperty(kept, "type");

/** Makes sense of what was kept, whatever has happened to it. */
export const repairLayout = (kept: unknown): TabLayout => {
  const { groups, focusedGroupId }: Kept<TabLayout> = isObject(kept) ? kept : {};
  const seen = new Set<string>();

  return settle({
    groups: selectObjects<KeptGroup>(groups)
      .filter(({ id }) => isString(id))
      .map(({ id = "", tabs, selectedTabHistory, width, ...group }) => ({
        ...getEmptyGroup(id),
        ...group,
        selectedTabHistory: Array.isArray(selectedTabHistory) ? selectedTabHistory : [],
        width: isNumber(width) && width > 0 ? width : 1,
        tabs: selectObjects<KeptTab>(tabs)
          .filter(isKeptTab)
          .filter((tab) => !seen.has(tab.id) && seen.add(tab.id)),
      })),
    focusedGroupId: isString(focusedGroupId) ? focusedGroupId : "",
  });
};

type Kept<Value> = { readonly [Name in keyof Value]?: Value[Name] | undefined };

const selectObjects = <Value>(list: unknown): readonly Kept<Value>[] =>
  Array.isArray(list) ? list.filter(isObject) : [];

const changeGroup = (
  layout: TabLayout,
  groupId: string,
  change: (group: KeptGroup) => KeptGroup,
): TabLayout => ({
  ...layout,
  groups: layout.groups.map((group) => (group.id === groupId ? change(group) : group)),
});

export const selectTab = (layout: TabLayout, tabId: string): TabLayout => {
  const group = findGroupOf(layout, tabId);

  return group
    ? settle(
        changeGroup({ ...layout, focusedGroupId: group.id }, group.id, (its) => ({
          ...its,
          selectedTabId: tabId,
        })),
      )
    : layout;
};

/** Adds a tab and selects it. An ephemeral one takes the place of the group's last. */
export const addTab = (
  layout: TabLayout,
  tab: KeptTab,
  { groupId = "", isEphemeral = false }: { groupId?: string | undefined; isEphemeral?: boolean },
): TabLayout => {
  const group = layout.groups.find(({ id }) => id === groupId) ?? getFocusedGroup(layout);
  const replaced = isEphemeral ? group.ephemeralTabId : undefined;

  return selectTab(
    changeGroup(layout, group.id, (its) => ({
      ...its,
      tabs: replaced
        ? its.tabs.map((its) => (its.id === replaced ? tab : its))
        : [...its.tabs, tab],
      ephemeralTabId: isEphemeral ? tab.id : its.ephemeralTabId,
    })),
    tab.id,
  );
};

/** The tab that the user was in before, or else the next one, or the one before. */
const findSuccessor = (
  { tabs, selectedTabId, selectedTabHistory }: KeptGroup,
  rest: readonly KeptTab[],
) => {
  const isLeft = (tabId: string | undefined) => rest.some(({ id }) => id === tabId);
  const index = tabs.findIndex(({ id }) => id === selectedTabId);

  return isLeft(selectedTabId)
    ? selectedTabId
    : (selectedTabHistory.findLast(isLeft) ??
        (tabs.slice(index).find(({ id }) => isLeft(id)) ?? rest.at(-1))?.id);
};

/** A group that loses its last tab so leaves, too, unless it is the only one. */
export const removeTabs = (layout: TabLayout, tabIds: readonly string[]): TabLayout => {
  const groups = layout.groups.map((group) => {
    const tabs = group.tabs.filter(({ id }) => !tabIds.includes(id));

    return { ...group, tabs, selectedTabId: findSuccessor(group, tabs) };
  });
  const remaining = groups.filter(
    ({ tabs }, index) => tabs.length > 0 || layout.groups[index]?.tabs.length === 0,
  );

  return settle({ ...layout, groups: remaining.length > 0 ? remaining : groups.slice(0, 1) });
};

export const makePermanent = (layout: TabLayout, tabId: string): TabLayout => ({
  ...layout,
  groups: layout.groups.map((group) =>
    group.ephemeralTabId === tabId ? { ...group, ephemeralTabId: undefined } : group,
  ),
});

/** Moves a tab before another one of a group, or to the group's end, and selects it. */
export const moveTab = (
  layout: TabLayout,
  tabId: string,
  groupId: string,
  beforeTabId?: string | undefined,
): TabLayout => {
  const source = findGroupOf(layout, tabId);
  const tab = source?.tabs.find(({ id }) => id === tabId);

  if (!source || !tab || tabId === beforeTabId || !layout.groups.some(({ id }) => id === groupId)) {
    return layout;
  }

  const insert = (group: KeptGroup) => {
    const others = group.tabs.filter(({ id }) => id !== tabId);
    const index = others.findIndex(({ id }) => id === beforeTabId);

    return { ...group, tabs: others.toSpliced(index < 0 ? others.length : index, 0, tab) };
  };

  // A tab that goes to another group is one that the user wants to keep.
  const without =
    source.id === groupId ? layout : makePermanent(removeTabs(layout, [tabId]), tabId);

  return selectTab(changeGroup(without, groupId, insert), tabId);
};

/** Moves a tab into a new group beside another one, of which it takes half of the width. */
export const splitGroup = (
  layout: TabLayout,
  groupId: string,
  {
    tabId,
    newGroupId,
    side,
  }: { readonly tabId: string; readonly newGroupId: string; readonly side: "left" | "right" },
): TabLayout => {
  const group = layout.groups.find(({ id }) => id === groupId);

  // It would only change places with an empty group.
  if (!group || (group.tabs.length === 1 && group.tabs[0]?.id === tabId)) {
    return layout;
  }

  const width = group.width / 2;
  const [narrowed, added] = [{ ...group, width }, getEmptyGroup(newGroupId, width)];
  const groups = side === "left" ? [added, narrowed] : [narrowed, added];

  return moveTab(
    { ...layout, groups: layout.groups.flatMap((its) => (its.id === groupId ? groups : its)) },
    tabId,
    newGroupId,
  );
};

/** Its tabs go to the end of a neighbour. */
export const closeGroup = (layout: TabLayout, groupId: string): TabLayout => {
  const index = layout.groups.findIndex(({ id }) => id === groupId);
  const group = layout.groups[index];
  const neighbour = layout.groups[index - 1] ?? layout.groups[index + 1];

  if (!group || !neighbour) {
    return layout;
  }

  return settle({
    focusedGroupId: layout.focusedGroupId === groupId ? neighbour.id : layout.focusedGroupId,
    groups: layout.groups
      .filter(({ id }) => id !== groupId)
      .map((its) =>
        its.id === neighbour.id
          ? { ...its, tabs: [...its.tabs, ...group.tabs], width: its.width + group.width }
          : its,
      ),
  });
};

/** Brings all tabs together where the user is. */
export const gatherGroups = (layout: TabLayout): TabLayout => {
  const focused = getFocusedGroup(layout);

  return settle({
    ...layout,
    groups: [
      {
        ...focused,
        tabs: [
          ...focused.tabs,
          ...layout.groups.filter(({ id }) => id !== focused.id).flatMap(({ tabs }) => tabs),
        ],
      },
    ],
  });
};

export const focusGroup = (layout: TabLayout, focusedGroupId: string): TabLayout => ({
  ...layout,
  focusedGroupId,
});

/** Gives a group a part of the width that it has together with the one before it. */
export const moveBorder = (layout: TabLayout, groupId: string, part: number): TabLayout => {
  const index = layout.groups.findIndex(({ id }) => id === groupId);
  const [before, group] = layout.groups.slice(index - 1, index + 1);

  if (!before || !group) {
    return layout;
  }

  const width = (before.width + group.width) * part;

  return {
    ...layout,
    groups: layout.groups.with(index, { ...group, width }).with(index - 1, {
      ...before,
      width: before.width + group.width - width,
    }),
  };
};

const assertCanBeArranged = (
  { groups, focusedGroupIndex }: MainViewTabArrangement,
  visibleTabIds: readonly string[],
) => {
  if (groups.length === 0) {
    throw new Error("An arrangement needs at least one group.");
  }

  const named = groups.flatMap(({ tabIds }) => tabIds);
  const unknown = named.find((id) => !visibleTabIds.includes(id));

  if (unknown !== undefined) {
    throw new Error(`There is no tab "${unknown}" in the main view.`);
  }

  const repeated = named.find((id, index) => named.indexOf(id) !== index);

  if (repeated !== undefined) {
    throw new Error(`Tab "${repeated}" is named more than once.`);
  }

  const share = groups
    .map(({ widthShare }) => widthShare)
    .find((widthShare) => widthShare !== undefined && !(widthShare > 0 && widthShare <= 1));

  if (share !== undefined) {
    throw new Error(`A share of the width must be above 0 and at most 1, not ${share}.`);
  }

  if (focusedGroupIndex !== undefined && !(focusedGroupIndex in groups)) {
    throw new Error(
      `There is no group ${focusedGroupIndex} to focus among the ${groups.length} given.`,
    );
  }
};

/** Those that are given no width share what the others leave, or are as wide as these on average. */
const getWidths = (groups: MainViewTabArrangement["groups"]) => {
  const given = groups.flatMap(({ widthShare }) => widthShare ?? []);
  const rest = 1 - sum(given);
  const other =
    rest > 0 ? rest / (groups.length - given.length) : sum(given) / Math.max(given.length, 1);

  return groups.map(({ widthShare }) => widthShare ?? other);
};

/**
 * Puts tabs into groups. Those that are not named stay in their group, behind the named ones, or come to the
 * last group if theirs leaves.
 */
export const arrangeTabs = (
  layout: TabLayout,
  arrangement: MainViewTabArrangement,
  visibleTabIds: readonly string[],
  createGroupId: () => string,
): TabLayout => {
  assertCanBeArranged(arrangement, visibleTabIds);

  const allTabs = new Map(layout.groups.flatMap(({ tabs }) => tabs.map((tab) => [tab.id, tab])));
  const named = new Set(arrangement.groups.flatMap(({ tabIds }) => tabIds));
  const widths = getWidths(arrangement.groups);
  const lastIndex = arrangement.groups.length - 1;

  const groups = arrangement.groups.map(({ tabIds }, index) => {
    const group = layout.groups[index] ?? getEmptyGroup(createGroupId());
    const sources = index === lastIndex ? layout.groups.slice(index) : [group];
    const tabs = [
      ...tabIds.flatMap((id) => allTabs.get(id) ?? []),
      ...sources.flatMap((source) => source.tabs.filter(({ id }) => !named.has(id))),
    ];

    return {
      ...group,
      tabs,
      selectedTabId:
        tabIds[0] ??
        (tabs.some(({ id }) => id === group.selectedTabId) ? group.selectedTabId : undefined),
      width: widths[index] ?? 1,
    };
  });

  return settle({
    groups,
    focusedGroupId: groups[arrangement.focusedGroupIndex ?? -1]?.id ?? layout.focusedGroupId,
  });
};
