import { observable, runInAction } from "mobx";
import { createCreatePlaceholderEntity } from "#catalog/create-placeholder/contracts.ts";
import {
  entityNameInputDisabledInjectionToken,
  onEntityCreateInjectionToken,
} from "#catalog/entities/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { openNodesInjectable } from "./state.ts";

/** The row in which the user names a new entity. There is one at most. */
export const createPlaceholderInjectable = make("navigator-create-placeholder", () =>
  observable.box<Entity | undefined>(undefined, { deep: false }),
);

export const creatingInjectable = make("creating-in-navigator", (di) => {
  const placeholder = di.inject(createPlaceholderInjectable);
  const isNameInputDisabled = di.inject(entityNameInputDisabledInjectionToken);
  const onCreate = di.inject(onEntityCreateInjectionToken);
  const { openNodes } = di.inject(openNodesInjectable);
  const set = (entity: Entity | undefined) => runInAction(() => placeholder.set(entity));

  return {
    /** Asks for a name first, where the new entity needs one. */
    start: async (parent: Entity) => {
      if (isNameInputDisabled(parent)) {
        await onCreate(parent, parent);

        return;
      }

      runInAction(() => openNodes.add(parent.metadata.uid));
      set(createCreatePlaceholderEntity(parent, false));
    },
    /** Leaves the row there when it fails. */
    create: async (parent: Entity, name: string) => {
      set(createCreatePlaceholderEntity(parent, true));

      try {
        await onCreate(parent, parent, name);
        set(undefined);
      } catch (error) {
        set(createCreatePlaceholderEntity(parent, false));

        throw error;
      }
    },
    cancel: () => set(undefined),
  };
});
