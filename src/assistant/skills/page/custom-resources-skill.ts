/*
 * Lets a model open the view of a custom resource for the user, narrowed by namespaces and a name
 * pattern. A call first checks that the cluster has the resource, then waits until the user
 * pauses, opens the tab, and uses the tab's id to set the filters. One skill serves both the ask
 * mode and the agent mode, through an injectable for each. The component at the end labels a call
 * in the chat.
 */
import {
  clusterAiSkillInjectionTokenForAgentMode,
  clusterAiSkillInjectionTokenForAskMode,
} from "#core/ai-chat/contracts.ts";
import { type AiSkill, getAiSkillKind } from "#core/ai-engine/contracts.ts";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
} from "#kube/clusters/contracts.ts";
import { selectNamespacesForTabInjectionToken } from "#kube/namespaces/contracts.ts";
import { customResourcesTableId } from "#resources/kinds/page/custom-resource/custom-resource-list.tsx";
import {
  setRegExpEnabledInjectionToken,
  setSearchTextInjectionToken,
} from "#resources/lists/toolbar/page/search-item.tsx";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import { getMessageContentOfSkill } from "./labelled-call.tsx";

/**
 * What the model passes in. It has to agree by hand with the JSON schema below, as nothing derives
 * one from the other.
 */
type Parameters = {
  readonly clusterId: string;
  readonly group: string;
  readonly resourceName: string;
  readonly namespaces?: readonly string[];
  readonly nameFilter?: string;
};

/**
 * Ties the skill to the component that shows its calls, so both use this one constant.
 */
const customResourcesSkillKind = getAiSkillKind()("show-custom-resources");

export const customResourcesSkillInjectable = make(
  "custom-resources-skill",
  (di): AiSkill<Parameters> => ({
    kind: customResourcesSkillKind,
    description:
      "Opens a Custom Resources view in Ostrel for a specific CRD (Custom Resource Definition). Use this when the user wants to see instances of a custom resource like Certificates, VirtualServices, etc. Requires the API group and resource name of the CRD.",
    requiresConfirmation: false,
    parameters: {
      type: "object",
      required: ["clusterId", "group", "resourceName"],
      properties: {
        clusterId: {
          type: "string",
          description: "The ID of the cluster to show custom resources for. This is required.",
        },
        group: {
          type: "string",
          description:
            "The API group of the CRD (e.g., 'cert-manager.io', 'networking.istio.io', 'stable.example.com'). This is required.",
        },
        resourceName: {
          type: "string",
          description:
            "The plural resource name of the CRD (e.g., 'certificates', 'virtualservices', 'crontabs'). This is required.",
        },
        namespaces: {
          type: "array",
          items: { type: "string" },
          description:
            "Filter custom resources by one or more namespaces. If not specified, shows resources from all namespaces (if the CRD is namespaced).",
        },
        nameFilter: {
          type: "string",
          description: "Filter custom resources by name pattern (regex supported).",
        },
      },
    },
    invoke: async ({ clusterId, group, resourceName, namespaces = [], nameFilter }, { signal }) => {
      // For the group "cert-manager.io" and the name "certificates" this is
      // "/apis/cert-manager.io/certificates". It has no version, and serves both for the check and
      // for the tab.
      const resource = `/apis/${group}/${resourceName}`;
      // Read once, at the start of the call; a change of readiness during the wait below isn't
      // noticed.
      const isReady = di.inject(clusterIsReadyInjectionToken, clusterId).get();

      // The resources are checked just for a cluster that is ready. For another one the tab is
      // opened unchecked, rather than telling the model that something doesn't exist.
      if (isReady && !di.inject(clusterKnownResourcesInjectionToken, clusterId).has(resource)) {
        throw new Error(
          `There is no such view: the cluster has no "${resourceName}" in the API group "${group}".`,
        );
      }

      // The user may be typing into the view that goes.
      await di.inject(userInputInjectionToken).untilPause(signal);
      // The call may have been aborted during the wait. Then it ends here, before the user's view
      // changes.
      signal.throwIfAborted();
      const showTab = await di.inject(showEphemeralTabInjectionToken);
      // The id is needed below, so the filters can't be set before the tab is there.
      const tabId = await showTab({ clusterId, resource });

      // An empty list is treated like a missing one: the tab's own selection isn't touched.
      if (namespaces.length > 0) {
        const select = await di.inject(selectNamespacesForTabInjectionToken, { clusterId, tabId });
        select(namespaces);
      }

      // Compared with undefined, so an empty filter is still passed on as a search text.
      if (nameFilter !== undefined) {
        // Both injections below get this same object, so that the switch and the text apply to the
        // same list in the same tab.
        const list = { clusterId, tabId, group, name: resourceName };
        const enableRegExp = await di.inject(
          setRegExpEnabledInjectionToken.for(customResourcesTableId),
          list,
        );
        // Turned on before the text is set, so that a pattern such as "web-.*" isn't first
        // searched for literally.
        enableRegExp(true);
        const search = await di.inject(
          setSearchTextInjectionToken.for(customResourcesTableId),
          list,
        );
        search(nameFilter);
      }

      // The model gets this once the filters are set as well. It learns nothing of what the view
      // shows.
      return "Done";
    },
  }),
);

/**
 * The same skill under the token of the ask mode. It may be there because it shows a view and is
 * declared to need no confirmation.
 */
export const customResourcesSkillForAskModeInjectable = getInjectable({
  id: "custom-resources-skill-for-ask-mode",
  injectionToken: clusterAiSkillInjectionTokenForAskMode,
  instantiate: (di): AiSkill => di.inject(customResourcesSkillInjectable),
});

export const customResourcesSkillForAgentModeInjectable = getInjectable({
  id: "custom-resources-skill-for-agent-mode",
  injectionToken: clusterAiSkillInjectionTokenForAgentMode,
  instantiate: (di): AiSkill => di.inject(customResourcesSkillInjectable),
});

/**
 * Names the resource as a CRD is named, plural first: "certificates.cert-manager.io".
 */
export const CustomResourcesSkillMessageContent = getMessageContentOfSkill(
  customResourcesSkillKind,
  "Show custom resources:",
  ({ resourceName, group }: Parameters) => `${resourceName}.${group}`,
);
