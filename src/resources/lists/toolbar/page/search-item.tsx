/*
 * Keeps, shows and applies the search of a list. The state of each tab lives as an entry in one
 * persisted array, and `getSearchOfTab` wraps that entry in three observable fields. The search
 * field writes to them, the filter computes a test from them, and the setters and the reset change
 * them from elsewhere. All of these reach the same state through the search token, with the
 * lifecycle that the list passes in.
 */
import {
  computed,
  type IObservableArray,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import { observer } from "mobx-react";
import { type ReactNode, useState } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken, type Token } from "#core/container/injection-token.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { getSearchTest, type SearchFilter } from "#core/utilities/texts/search.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { isInCluster } from "#kube/api/synthetic-objects.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { ListLifecycle } from "#resources/lists/page/item-list-bunch.ts";
import {
  kubeListScopeStorageKey,
  kubeListViewScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import {
  getTokensOfList,
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import { focusFirstRow } from "#resources/lists/page/move-among-rows.ts";
import {
  getPersistedInjectionToken,
  removeManyPersistedStatesInjectionToken,
} from "#storage/persisted-state/contracts.ts";
import {
  RegExpEnabledToggle,
  StrictCaseToggle,
} from "#ui/components/search-bar/search-controls.tsx";
import { SearchInputContainer } from "#ui/components/search-bar/search-input-container.tsx";
import { getSearchLibraryInjectable } from "#ui/components/search-bar/search-library.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";
import { afterPaint } from "./after-paint.ts";

/**
 * Shaped like MobX boxes, so that the input and the toggles can read and write them directly.
 * Behind them stands an entry of the persisted array.
 */
type ListSearch = {
  readonly text: IObservableValue<string>;
  readonly strictCase: IObservableValue<boolean>;
  readonly regExp: IObservableValue<boolean>;
};

/** The search in a list, for the kind of its table. */
export const listSearchInjectionToken = getInjectionToken<Promise<ListSearch>, object>({
  id: "list-search",
});

/** A function that changes the search in a list, for the kind of its table and with the list's parameter. */
export const setSearchTextInjectionToken = getInjectionToken<
  Promise<(text: string) => void>,
  object
>({ id: "set-list-search-text" });

/** A function that changes the search in a list, for the kind of its table and with the list's parameter. */
export const setRegExpEnabledInjectionToken = getInjectionToken<
  Promise<(isEnabled: boolean) => void>,
  object
>({ id: "set-list-search-reg-exp-enabled" });

const SearchField = observer(
  ({
    tableId,
    param,
    placeholder,
  }: ListPartProps & { readonly placeholder: string | undefined }): ReactNode => {
    // The token gives a promise, while the hook hands over the search itself, so its fields can be
    // used right away.
    const search = useInject(listSearchInjectionToken.for(tableId), param);
    const getSearchLibrary = useInject(getSearchLibraryInjectable);
    // Made once for each mounted field. A plain call would build a new library with every render.
    const [library] = useState(() => getSearchLibrary(tableId, search));

    return (
      <SearchInputContainer
        searchText={search.text}
        regExp={search.regExp}
        placeholder={placeholder}
        library={library}
        onKeyUp={({ key, currentTarget }) => {
          // Several lists can be in the page at once, so Enter moves to the first row of the list
          // around this very field.
          const list = currentTarget.closest<HTMLElement>(".ItemListLayout");

          if (key === "Enter" && list) {
            focusFirstRow(list);
          }
        }}
        toolbar={
          <>
            <StrictCaseToggle state={search.strictCase} />
            <RegExpEnabledToggle state={search.regExp} />
          </>
        }
        $flexChild
        $className="ListSearch"
      />
    );
  },
);

/** What is searched for in the list of a tab. */
type KeptSearch = {
  /**
   * Identifies the entry: a change replaces the one with the same id, so a tab has one at most.
   */
  readonly tabId: string;
  readonly text: string;
  readonly strictCase: boolean;
  readonly regExp: boolean;
};

/** Nobody has so many tabs with one list open. What closed ones have searched for is dropped in time. */
const mostSearches = 50;

/** A new tab begins with the latest search, and keeps it while others search for something else. */
const getSearchOfTab = (searches: IObservableArray<KeptSearch>, tabId: string): ListSearch => {
  // Looked up anew with each read, because changes replace entries instead of altering them.
  // Reading through the observable array is also what lets observers notice a change.
  const find = () => searches.find((search) => search.tabId === tabId);
  // The order of the spreads matters: defaults first, then the latest entry, then the tab's own
  // id. If the last search was "web" in tab `a`, tab `b` starts with "web" under its own id. It
  // also stands in when the tab's entry has been dropped.
  const first = { text: "", strictCase: false, regExp: false, ...searches.at(-1), tabId };

  const change = (changed: Partial<KeptSearch>) =>
    runInAction(() => {
      // The changed entry is taken out and put back at the end, so the array runs from the oldest
      // change to the latest. That is why `at(-1)` finds the latest search and why the cut to the
      // last 50 drops those untouched for longest.
      const others = searches.filter((search) => search.tabId !== tabId);
      searches.replace([...others, { ...(find() ?? first), ...changed }].slice(-mostSearches));
    });

  // A new tab gets its entry at once, without waiting for the user to type, and thereby counts as
  // the latest.
  if (!find()) {
    change({});
  }

  const getField = <Name extends keyof KeptSearch>(
    name: Name,
  ): IObservableValue<KeptSearch[Name]> => ({
    get: () => (find() ?? first)[name],
    set: (value) => change({ [name]: value }),
  });

  return {
    text: getField("text"),
    strictCase: getField("strictCase"),
    regExp: getField("regExp"),
  };
};

/** Lets users search a list. What they search for in a tab is kept for the next start. */
export const getSearchInputToolbarItemBunch = <Item, Param extends object>({
  tableId,
  placeholder,
  lifecycle,
  storageKey,
  searchFilters,
}: {
  readonly tableId: TableKind<Item>;
  readonly placeholder?: string | undefined;
  /** That of one view of the list. */
  readonly lifecycle: ListLifecycle<Param>;
  /** Of lists with the same key, a new one begins with the latest search. */
  readonly storageKey: (param: Param) => readonly string[];
  readonly searchFilters: readonly SearchFilter<Item>[];
}) => {
  const { contributables } = getTokensOfList<Item, Param>(tableId);
  // The cast only narrows the param's type from `object` to that of this list; the token stays the
  // same.
  const searchToken = listSearchInjectionToken.for(tableId) as unknown as Token<
    (param: Param) => Promise<ListSearch>
  >;

  return getInjectableBunch({
    search: getInjectable({
      id: `list-search-for(${tableId})`,
      injectionToken: searchToken,
      lifecycle,
      instantiate: async (di, param: Param): Promise<ListSearch> => {
        const searches = await di
          .inject(getPersistedInjectionToken)(
            ["list-search", tableId, ...storageKey(param), "searches"],
            observable.array<KeptSearch>([], { deep: false }),
            isObject,
          )
          .promise();
        // Params without a tab id share a single entry under their storage key.
        const { tabId = "" } = param as Partial<ClusterTab>;

        return getSearchOfTab(searches, tabId);
      },
    }),
    filter: getInjectable({
      id: `list-search-filter-for(${tableId})`,
      injectionToken: contributables.filterInjectionToken,
      lifecycle,
      instantiate: async (di, param: Param) => {
        const { text, strictCase, regExp } = await di.inject(searchToken, param);
        // The field shows a typed letter first, and the filtering follows after the paint, so
        // typing doesn't wait for a long list. The two toggles are read directly and take effect
        // at once.
        const searchText = afterPaint(text);

        // Undefined stands for no filter, so an empty search tests no items at all.
        return computed(() =>
          searchText.get()
            ? getSearchTest({
                searchFilters,
                searchText: searchText.get(),
                strictCase: strictCase.get(),
                regExpEnabled: regExp.get(),
              })
            : undefined,
        );
      },
    }),
    reset: getInjectable({
      id: `reset-list-search-for(${tableId})`,
      injectionToken: contributables.onResetFiltersInjectionToken,
      lifecycle,
      // Clears the text alone; strict case and regular expressions stay as the user set them. The
      // setter is injected only when the reset is called.
      instantiate: (di, param: Param) => () => {
        void di.inject(setSearchTextInjectionToken.for(tableId), param).then((set) => set(""));
      },
    }),
    setSearchText: getInjectable({
      id: `set-list-search-text-for(${tableId})`,
      injectionToken: setSearchTextInjectionToken.for(tableId),
      lifecycle,
      instantiate: async (di, param) => {
        const { text } = await di.inject(searchToken, param as Param);

        return (next: string) => runInAction(() => text.set(next));
      },
    }),
    setRegExpEnabled: getInjectable({
      id: `set-list-search-reg-exp-enabled-for(${tableId})`,
      injectionToken: setRegExpEnabledInjectionToken.for(tableId),
      lifecycle,
      instantiate: async (di, param) => {
        const { regExp } = await di.inject(searchToken, param as Param);

        return (isEnabled: boolean) => runInAction(() => regExp.set(isEnabled));
      },
    }),
    forgetGoneCluster: getInjectable({
      id: `forget-list-search-of-gone-cluster-for(${tableId})`,
      injectionToken: onDockViewDestroyInjectionToken,
      // Names the beginning of the key under which searches are kept. This relies on `storageKey`
      // putting the cluster id first.
      instantiate: (di) => (clusterId) =>
        di.inject(removeManyPersistedStatesInjectionToken, ["list-search", tableId, clusterId])(),
    }),
    toolbarItem: getInjectable({
      id: `search-toolbar-item-for(${tableId})`,
      injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
      instantiate: () => ({
        orderNumber: 20,
        // Created once per instance of the item. A component made anew on each render would be
        // remounted by React, and the field would lose its focus.
        Component: (props: ListPartProps) => <SearchField {...props} placeholder={placeholder} />,
      }),
    }),
  });
};

/**
 * Spares collecting the search fields again for each letter typed. The keys are weak, so the texts
 * of an object that has been replaced can go together with it.
 */
const textsOfObjects = new WeakMap<KubeObject, readonly string[]>();

/** By which an object is found. Those of a cluster never change: others take their place. */
export const getTextsOfObject = (object: KubeObject): readonly string[] =>
  isInCluster(object)
    ? getOrInsertWith(textsOfObjects, object, () => object.getSearchFields())
    : object.getSearchFields();

/** Lets users search a list of Kubernetes objects, in each tab for something else. */
export const getKubeObjectSearchToolbarItemBunch = ({
  tableId,
  placeholder,
}: {
  readonly tableId: TableKind<KubeObject>;
  readonly placeholder?: string | undefined;
}) =>
  getSearchInputToolbarItemBunch<KubeObject, ClusterTab>({
    tableId,
    placeholder,
    lifecycle: kubeListViewScopeLifecycle,
    storageKey: kubeListScopeStorageKey,
    searchFilters: [getTextsOfObject],
  });
