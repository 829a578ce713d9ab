/*
 * Shows a Kubernetes object in an editor tab of its cluster's dock and, if the request brings
 * YAML, merges that into the text of the editor. The request is checked first, then the cluster is
 * connected, the tab is found or opened, and its content is awaited, because the editor loads the
 * object by itself. The result is only put into the tab; no step here asks for it to be saved.
 */
import { make } from "#core/container/injectable.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { isPlainRecord } from "#kube/api/documents.ts";
import {
  createSelfLinkForKubeResourceInjectionToken,
  kubeResourceIsNamespacedInjectionToken,
} from "#kube/kind-registry/lookups/contracts.ts";
import {
  clusterScopedDockIdInjectionToken,
  getTabInputInjectionToken,
  renameTabInjectionToken,
  selectTabByIdInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  editResourceDockTabType,
  getEditResourceContentInjectionToken,
  type ResourceToEdit,
  setEditResourceContentInjectionToken,
  showEditResourceTabInjectionToken,
} from "#workspace/edit-resource/contracts.ts";
import type { EditResourceRequest } from "../contracts.ts";
import { mergeObjects } from "../merge-objects.ts";
import { connectForToolInjectable } from "./connect.ts";
import { findKindInjectable } from "./find-kind.ts";

/** How long the editor may take to load the object, in milliseconds. */
const contentTimeLimit = 10_000;

/** Brings the tab to the front that has the object already, or opens one. */
export const showEditorInjectable = make(
  "show-editor-for-ai-tool",
  (di) => async (dockId: string, resource: ResourceToEdit, title: string) => {
    const tabs = await di.inject(tabsInjectionToken, dockId);
    const getInput = di.inject(getTabInputInjectionToken);

    for (const { id: tabId, type } of tabs.get()) {
      // Inputs are loaded only for tabs of the edit type; for others this is false and the check
      // below skips them.
      const input =
        type === editResourceDockTabType &&
        (await getInput<ResourceToEdit>({ dockId, tabId }).promise()).get();

      // The self link identifies the object. The cluster needs no comparison, since the caller
      // takes the dock from the cluster's id.
      if (input && input.selfLink === resource.selfLink) {
        (await di.inject(selectTabByIdInjectionToken, dockId))(tabId);

        return tabId;
      }
    }

    // Only a new tab gets the title; one that was found keeps the title it has.
    const { tabId } = await (await di.inject(showEditResourceTabInjectionToken, dockId))(resource);
    (await di.inject(renameTabInjectionToken, dockId))(tabId, title);

    return tabId;
  },
);

/**
 * Parses both texts and writes the merged value out anew, so comments in the editor's text are not
 * carried over. With "replicas: 1" in the text and "replicas: 3" in the part, the result has 3 and
 * keeps the other fields. Gives undefined if either text cannot be parsed or the part is no
 * object.
 */
const merge = (text: string, part: string): string | undefined => {
  const whole = yaml.parse(text);
  const changes = yaml.parse(part);

  if (!whole.isOk || !changes.isOk || !isPlainRecord(changes.value)) {
    return undefined;
  }

  const merged = yaml.stringify(mergeObjects(whole.value, changes.value));

  return merged.isOk ? merged.value : undefined;
};

export const editResourceInjectable = make(
  "edit-resource-for-ai-tool",
  (di) =>
    async ({
      clusterId,
      resourceType,
      resourceName,
      namespace,
      yaml: part,
    }: EditResourceRequest) => {
      const { kind, apiVersion } = di.inject(findKindInjectable)(resourceType);
      // A kind for which nothing is registered gives undefined here, and then no namespace is
      // demanded.
      const [isNamespaced] = di.injectMany(kubeResourceIsNamespacedInjectionToken.for(kind));

      if (isNamespaced && !namespace) {
        throw new Error(`Namespace is required for ${resourceType}`);
      }

      // Comes after the checks, so that a request with an unknown type or a missing namespace
      // fails without connecting anything.
      await di.inject(connectForToolInjectable)(clusterId);
      const createSelfLink = di.inject(createSelfLinkForKubeResourceInjectionToken.for(kind));
      const dockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
      const tabId = await di.inject(showEditorInjectable)(
        dockId,
        {
          clusterId,
          kind,
          name: resourceName,
          selfLink: createSelfLink({ apiVersion, name: resourceName, namespace }),
        },
        `${kind} ${namespace ? `${namespace}/` : ""}${resourceName}`,
      );

      // Without YAML the request only wanted the object shown, so an open tab keeps its text
      // untouched.
      if (!part) {
        return;
      }

      const getContent = await di.inject(getEditResourceContentInjectionToken, dockId);
      // A tab opened just now may have no content yet. Merging needs the whole object, so this
      // waits for it, but no longer than the limit.
      const content = await waitUntilDefined(getContent(tabId), {
        signal: AbortSignal.timeout(contentTimeLimit),
      });

      if (!content.isOk) {
        throw new Error(`Timed out waiting for editor content for ${resourceType}/${resourceName}`);
      }

      const merged = merge(content.value, part);

      if (!merged) {
        throw new Error(`Failed to merge YAML for ${resourceType}/${resourceName}`);
      }

      const setContent = await di.inject(setEditResourceContentInjectionToken, dockId);
      await setContent(tabId, merged);
    },
);
