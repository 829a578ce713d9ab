/*
 * Implements the operations through which other code opens an edit tab and reads or replaces its
 * text. Each is kept per dock, and the tab id given to the returned function finds the tab's data.
 * Reading and writing go through the same model as the editor, so both sides see one text.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import { openTabForInputInjectionToken } from "#workspace/dock/contracts.ts";
import {
  editResourceDockTabType,
  getEditResourceContentInjectionToken,
  type ResourceToEdit,
  setEditResourceContentInjectionToken,
  showEditResourceTabInjectionToken,
} from "../contracts.ts";
import { editResourceTabData } from "./tab-data.ts";

export const showEditResourceTabInjectable = getInjectable({
  id: "show-edit-resource-tab",
  injectionToken: showEditResourceTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => (input: ResourceToEdit) => {
    // A link that can't be parsed gives no namespace, just like an object without one. The title
    // is then "Node: a" instead of "Pod: default/a".
    const { namespace } = parseKubeApi(input.selfLink) ?? {};

    return di.inject(
      openTabForInputInjectionToken,
      dockId,
    )({
      type: editResourceDockTabType,
      // Other namespaces often have one of the same name.
      title: `${input.kind}: ${namespace ? `${namespace}/` : ""}${input.name}`,
      input,
    });
  },
});

export const getEditResourceContentInjectable = getInjectable({
  id: "get-edit-resource-content",
  injectionToken: getEditResourceContentInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => (tabId: string) => {
    const { model } = di.inject(editResourceTabData.data, { dockId, tabId });

    // Stays undefined until the model exists. An empty text also becomes undefined, so callers
    // can't tell the two apart.
    return computed(() => model.get()?.configuration.value.get() || undefined);
  },
});

export const setEditResourceContentInjectable = getInjectable({
  id: "set-edit-resource-content",
  injectionToken: setEditResourceContentInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, dockId: string) => async (tabId: string, text: string) => {
    // Takes the path of typed text. While the tab has no model yet, the call does nothing and the
    // text isn't kept for later.
    di.inject(editResourceTabData.data, { dockId, tabId })
      .model.get()
      ?.configuration.onChange(text);
  },
});
