/*
 * Defines two synced stores, one for the platform's status and one for facts about the machine.
 * Each consists of a default model, a class that reads and changes it, and an initializer that
 * ties both to the store's name. Reads take the current model directly, while changes return a
 * promise and name only the field that changes.
 */
import {
  getStoreInitializer,
  ObservableSyncStore,
} from "#storage/configuration-stores/synced-stores/contracts.ts";

/**
 * Starts as false, so that the platform doesn't count as well before it has been asked.
 */
export const defaultVovuraVarevStatusModel = { ok: false };

/** Whether the platform has answered when main last asked. */
export class VovuraVarevStatusStore extends ObservableSyncStore<
  typeof defaultVovuraVarevStatusModel
> {
  get ok(): boolean {
    return this.model.ok;
  }

  updateOk(ok: boolean): Promise<void> {
    return this.change({ ok });
  }
}

export const initializeVovuraVarevStatusStore = getStoreInitializer(
  "ostrel-cloud-status-store",
  defaultVovuraVarevStatusModel,
  VovuraVarevStatusStore,
);

export const defaultLocalMetadataModel = { machineId: "", hostname: "" };

/** The facts that earlier versions kept of the machine. */
export class LocalMetadataStore extends ObservableSyncStore<typeof defaultLocalMetadataModel> {
  getMachineId(): string {
    return this.model.machineId;
  }

  getHostname(): string {
    return this.model.hostname;
  }

  updateMachineId(machineId: string): Promise<void> {
    return this.change({ machineId });
  }

  updateHostname(hostname: string): Promise<void> {
    return this.change({ hostname });
  }
}

export const initializeLocalMetadataStore = getStoreInitializer(
  "local-metadata-store",
  defaultLocalMetadataModel,
  LocalMetadataStore,
);
