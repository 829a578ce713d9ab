import { computed, observable, runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getDockViewTabLifespanPersistedInjectionToken,
  pushTabInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  getEditResourceContentInjectionToken,
  type ResourceToEdit,
  setEditResourceContentInjectionToken,
  showEditResourceTabInjectionToken,
} from "../contracts.ts";
import { editResourceTabData, editResourceTabType } from "./tab-data.ts";

export const showEditResourceTabInjectable = getInjectable({
  id: "show-edit-resource-tab",
  injectionToken: showEditResourceTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => {
    const pushTab = await di.inject(pushTabInjectionToken, dockId);

    return async (resource: ResourceToEdit) => {
      const tab = { dockId, tabId: di.inject(getRandomIdInjectionToken)() };
      const input = await di
        .inject(getDockViewTabLifespanPersistedInjectionToken)(
          tab,
          "input",
          observable.box<ResourceToEdit | undefined>(undefined, { deep: false }),
        )
        .promise();
      runInAction(() => input.set(resource));
      pushTab({
        id: tab.tabId,
        type: editResourceTabType,
        title: `${resource.kind}: ${resource.name}`,
      });

      return tab;
    };
  },
});

export const getEditResourceContentInjectable = getInjectable({
  id: "get-edit-resource-content",
  injectionToken: getEditResourceContentInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => (tabId: string) => {
    const { model } = di.inject(editResourceTabData.data, { dockId, tabId });

    return computed(() => model.get()?.configuration.value.get() || undefined);
  },
});

export const setEditResourceContentInjectable = getInjectable({
  id: "set-edit-resource-content",
  injectionToken: setEditResourceContentInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => async (tabId: string, text: string) => {
    di.inject(editResourceTabData.data, { dockId, tabId })
      .model.get()
      ?.configuration.onChange(text);
  },
});
