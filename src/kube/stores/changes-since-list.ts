import { isDefined } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";

const getVersion = (item: KubeObject) => Number(item.getResourceVersion());

/** What was made, changed and removed while lists are on their way, which tell of what was before. */
export const createChangesSinceList = <Item extends KubeObject>() => {
  const kept = new Map<string, Item>();
  const removedIds = new Set<string>();

  const getLatest = (listed: Item): Item | undefined => {
    const own = kept.get(listed.selfLink);

    if (removedIds.has(listed.getId())) {
      return undefined;
    }

    return own && getVersion(own) > getVersion(listed) ? own : listed;
  };

  return {
    clear() {
      kept.clear();
      removedIds.clear();
    },
    keep(item: Item) {
      kept.set(item.selfLink, item);
    },
    remove(item: Item) {
      kept.delete(item.selfLink);
      removedIds.add(item.getId());
    },
    /** The items of a list as they are now. */
    apply(listed: readonly Item[]): readonly Item[] {
      return kept.size + removedIds.size === 0 ? listed : listed.map(getLatest).filter(isDefined);
    },
    /** Whether an item was kept since the list of a version, which can't have it then. */
    isNewerThan(version: string | undefined, item: Item): boolean {
      return kept.has(item.selfLink) && getVersion(item) > Number(version);
    },
  };
};
