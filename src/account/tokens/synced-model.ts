/*
 * Holds the latest model of a synced store in a MobX box, so that what a subclass reads is
 * tracked, while its changes go out through the store.
 */
import { observable, runInAction } from "mobx";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  type ElectronSyncStore,
  modelUpdateEventName,
  OstrelSyncStore,
} from "#storage/configuration-stores/synced-stores/contracts.ts";

/** A synced store whose fields can be observed. */
export class ObservableStore<Model extends object> extends OstrelSyncStore<Model> {
  private readonly latest;
  private readonly stopFollowing: Disposer;

  constructor(store: ElectronSyncStore<Model>) {
    super(store);
    // Only the replacement of the whole model is observed; a field changed in place would wake
    // nobody.
    this.latest = observable.box(store.getModel(), { deep: false });
    this.stopFollowing = store.events.on(modelUpdateEventName, (model) =>
      runInAction(() => this.latest.set(model)),
    );
  }

  protected get model(): Model {
    return this.latest.get();
  }

  protected change(fields: Partial<Model>): Promise<void> {
    // Fields that aren't named keep the value the store has now.
    return this.update({ ...this.store.getModel(), ...fields });
  }

  override dispose(): void {
    this.stopFollowing();
    super.dispose();
  }
}
