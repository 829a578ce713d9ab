/*
 * Finds the items that kinds contribute under the nodes of the tree and turns them into entities
 * that the tree can show like others. A parent is announced through start. Once the sources are
 * read, each child kind of that parent gets a source, which asks for its items and stands in with
 * a loading row until they come. Answers are themselves computed values, so later changes arrive
 * without asking again. Sources are grouped by parent for the rows, and nodes are indexed by uid
 * for finding the item behind a row.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import {
  getNavigatorNodeUid,
  type NavigatorItem,
  type NavigatorItemKindDeclaration,
  type NavigatorPlace,
  navigatorItemsInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Entity, entityApiVersion, loadingKind } from "#kube/entities/contracts.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { toItemEntityKind } from "./places.ts";

/** A node whose items are to be known. */
type ItemParent = {
  readonly uid: string;
  readonly place: NavigatorPlace;
  readonly item: NavigatorItem;
  /**
   * While this is false the source shows neither items nor a loading row, though it still asks.
   */
  readonly childrenShown: IComputedValue<boolean>;
};

/** An item where it stands in the tree. */
type ItemNode = {
  readonly uid: string;
  readonly parentUid: string;
  readonly place: NavigatorPlace;
  readonly item: NavigatorItem;
  readonly parentItem: NavigatorItem;
  readonly declaration: NavigatorItemKindDeclaration;
  readonly entity: Entity;
};

type Items = IComputedValue<readonly NavigatorItem[]>;

/** What one kind has under one parent. */
type ItemSource = {
  readonly parent: ItemParent;
  /**
   * Starts as asked and changes once, to answered or to failed. There is no second try.
   */
  readonly status: { current: "asked" | "answered" | "failed" };
  readonly entities: IComputedValue<readonly Entity[]>;
  readonly nodes: IComputedValue<readonly ItemNode[]>;
};

/** The items that kinds hang under the nodes of the tree, each kind asked once for each parent. */
export const navigatorItemSourcesInjectable = make("navigator-item-sources", (di) => {
  const { childKindsOf } = di.inject(navigatorKindsInjectable);
  const logError = di.inject(logErrorInjectionToken);
  const parents = observable.map<string, ItemParent>([], { deep: false });
  // Keeps the sources when the list is computed again, so adding a parent does not ask the kinds
  // of the others once more.
  const sources = new Map<string, ItemSource>();

  const createSource = (
    declaration: NavigatorItemKindDeclaration,
    parent: ItemParent,
  ): ItemSource => {
    const { kind, kindId, scopeIds } = declaration;
    const status = observable<ItemSource["status"]>({ current: "asked" });
    // Holds the computed list and not its items, so whoever reads through it follows both the
    // arrival of the answer and its later changes.
    const items = observable.box<Items | undefined>(undefined, { deep: false });

    const ask = async () => {
      // Not while the list of sources is being computed.
      await undefined;

      try {
        const token: InjectionToken2<(...parentIds: string[]) => Promise<Items>> =
          navigatorItemsInjectionToken.for(kind).for(scopeIds);
        // The parent ids go in as arguments, outermost first. The first answer is the one used,
        // but all are awaited, so a rejection of any fails the source.
        const [answer] = await Promise.all(di.injectMany(token, ...parent.place.ids));
        // One action for both, so no observer sees the items while the status still says asked.
        runInAction(() => {
          items.set(answer);
          status.current = "answered";
        });
      } catch (error) {
        logError(`The navigator items of "${kindId}" failed to load: ${formatUnknownError(error)}`);
        runInAction(() => {
          status.current = "failed";
        });
      }
    };

    // Errors are caught inside, so the promise needs no handling here.
    void ask();

    // Real items only. The loading row has no node, so nodeOf finds nothing for it.
    const nodes = computed(() =>
      parent.childrenShown.get()
        ? (items.get()?.get() ?? [])
            .filter((item) => isVisible(item))
            .map((item) => toNode(declaration, parent, item, childKindsOf(kindId).length > 0))
        : [],
    );

    const placeholder = getPlaceholder(kindId, parent.uid);

    return {
      parent,
      status,
      nodes,
      entities: computed(() => {
        // A failed kind takes its loading row away and leaves the rows of other kinds alone.
        if (!parent.childrenShown.get() || status.current === "failed") {
          return [];
        }

        // An answer with no items gives no rows, which differs from having no answer yet.
        return items.get() ? nodes.get().map(({ entity }) => entity) : [placeholder];
      }),
    };
  };

  // Reading this is what creates the sources, and so what makes the kinds ask. The key is a JSON
  // pair, so two different pairs of kind and parent cannot run together into the same text.
  const allSources = computed(() =>
    [...parents.values()].flatMap((parent) =>
      childKindsOf(parent.place.kind).map((declaration) =>
        getOrInsertWith(sources, JSON.stringify([declaration.kindId, parent.uid]), () =>
          createSource(declaration, parent),
        ),
      ),
    ),
  );

  const sourcesByParent = computed(() => Map.groupBy(allSources.get(), ({ parent }) => parent.uid));
  const sourcesUnder = (parentUid: string) => sourcesByParent.get().get(parentUid) ?? [];

  const nodesByUid = computed(
    () =>
      new Map(allSources.get().flatMap(({ nodes }) => nodes.get().map((node) => [node.uid, node]))),
  );

  return {
    // The first parent given for a uid stays. Later calls with the same uid change nothing, so its
    // sources keep the item and place they began with.
    start: (parent: ItemParent) =>
      runInAction(() => {
        if (!parents.has(parent.uid)) {
          parents.set(parent.uid, parent);
        }
      }),
    nodeOf: (uid: string): ItemNode | undefined => nodesByUid.get().get(uid),
    /** A kind that failed has no more to say. */
    haveSettledUnder: (parentUid: string): boolean =>
      sourcesUnder(parentUid).every(({ status }) => status.current !== "asked"),
    // Includes the loading rows, and is empty for a parent that was not started or has no child
    // kinds.
    entitiesUnder: (parentUid: string): readonly Entity[] =>
      sourcesUnder(parentUid).flatMap(({ entities }) => entities.get()),
  };
});

/**
 * The place of an item is its parent's ids plus its own: under the ids a and b, item c stands at
 * a, b, c. The uid is derived from that place and its kind. An item is a folder when its kind has
 * child kinds, even if they turn out to have nothing under it.
 */
const toNode = (
  declaration: NavigatorItemKindDeclaration,
  parent: ItemParent,
  item: NavigatorItem,
  hasChildKinds: boolean,
): ItemNode => {
  const { kindId } = declaration;
  const place = { kind: kindId, ids: [...parent.place.ids, item.id] };
  const uid = getNavigatorNodeUid(place);

  return {
    uid,
    parentUid: parent.uid,
    place,
    item,
    parentItem: parent.item,
    declaration,
    entity: {
      apiVersion: entityApiVersion,
      kind: toItemEntityKind(kindId),
      subKind: hasChildKinds ? "folder" : "leaf",
      metadata: {
        uid,
        id: item.id,
        name: item.name,
        parentId: parent.uid,
        sourceId: toSourceId(kindId),
        labels: {},
      },
    },
  };
};

/**
 * Shared by items and their loading row, so both name the same source.
 */
const toSourceId = (kindId: string) => `navigator-item-kind:${kindId}`;

/** Stands for the items of a kind until it has answered. */
const getPlaceholder = (kindId: string, parentUid: string): Entity => ({
  apiVersion: entityApiVersion,
  kind: loadingKind,
  subKind: "leaf",
  metadata: {
    uid: `${parentUid}/loading/${kindId}`,
    id: "loading",
    name: "Loading...",
    parentId: parentUid,
    sourceId: toSourceId(kindId),
    labels: {},
  },
});
