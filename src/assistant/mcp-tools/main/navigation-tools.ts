/*
 * Defines two tools with which an MCP client has the application window of Ostrel show something:
 * the details of one resource, or the list of one resource type. Both give getWindowToolInjectable
 * an input schema, a way to get the action from the container, and a function that turns a request
 * into what is sent and how it is told. The code here sends nothing itself.
 */
import {
  openResourceDetailsChannel,
  showResourceTabChannel,
} from "#assistant/dock-tools/contracts.ts";
import { getActionOfApplicationWindowInjectionToken } from "#assistant/dock-tools/main/contracts.ts";
import { clusterIdArgument, getWindowToolInjectable, resourceTypeArgument } from "./ask-window.ts";
import { optionalText, text } from "./call-clusters.ts";

export const mcpOpenResourceDetailsToolInjectable = getWindowToolInjectable({
  name: "open-resource-details",
  description:
    "Open the details panel for one specific Kubernetes resource in Ostrel when the user wants to inspect a known object such as a particular pod, deployment, service, or node. Use this after the target resource is already identified by name. Prefer show-resource-tab when the goal is to browse or filter a resource list instead of opening one object directly.",
  inputSchema: {
    clusterId: clusterIdArgument,
    resourceType: resourceTypeArgument,
    resourceName: text("The name of the resource to show details for"),
    namespace: optionalText("The namespace of the resource (required for namespaced resources)"),
  },
  // The channel settles what the window does: the injected function takes it and gives back the
  // action for that one message.
  getAction: (di) =>
    di.inject(getActionOfApplicationWindowInjectionToken)(openResourceDetailsChannel),
  // For a resource type of pods and the name web, the texts speak of "pods/web". The namespace is
  // in neither text, though it goes along in the request.
  ask: (request) => {
    const shown = `${request.resourceType}/${request.resourceName}`;

    return {
      request,
      doing: `opening ${shown}`,
      done: `Opened details for ${shown} in cluster ${request.clusterId}`,
    };
  },
});

export const mcpShowResourceTabToolInjectable = getWindowToolInjectable({
  name: "show-resource-tab",
  description:
    "Open a Kubernetes resource list view in Ostrel for browsing a resource type such as pods, deployments, or services in a cluster. Use this when the user wants to explore, scan, or filter a collection of resources, optionally within one namespace. Prefer open-resource-details when the user already knows the exact resource name and wants one object's details panel.",
  inputSchema: {
    clusterId: clusterIdArgument,
    resourceType: resourceTypeArgument,
    namespace: optionalText("Optional namespace to filter by"),
  },
  getAction: (di) => di.inject(getActionOfApplicationWindowInjectionToken)(showResourceTabChannel),
  // There is no single object to name here, so the texts carry just the type, and a namespace
  // filter travels in the request unmentioned.
  ask: (request) => ({
    request,
    doing: `navigating to ${request.resourceType}`,
    done: `Navigated to ${request.resourceType} view in cluster ${request.clusterId}`,
  }),
});
