/*
 * Defines the MCP tools that work in the dock: editors for new and existing resources, pod logs,
 * and terminals. Each pairs an action of the window with an ask function, and the shared builder
 * does the checking, running and reporting. The names that ask leaves in its request decide what
 * is looked for in the cluster beforehand, so dropping or adding a name there changes the check as
 * well. The two terminal tools share the rule that tells a pod from the local shell.
 */
import {
  createResourceActionInjectionToken,
  editResourceActionInjectionToken,
  hasInvisibleCharacter,
  openLogsActionInjectionToken,
  openTerminalActionInjectionToken,
  sendTerminalCommandActionInjectionToken,
} from "#assistant/dock-tools/contracts.ts";
import { clusterIdArgument, getWindowToolInjectable, resourceTypeArgument } from "./ask-window.ts";
import { optionalText, text } from "./call-clusters.ts";

export const mcpCreateResourceToolInjectable = getWindowToolInjectable({
  name: "create-resource",
  description:
    "Open the Create Resource editor in the Ostrel dock with the provided YAML pre-filled. The user must review and click Create to apply. This does NOT create the resource directly.",
  inputSchema: {
    clusterId: clusterIdArgument,
    yaml: text("The YAML content to pre-fill in the editor"),
  },
  getAction: (di) => di.inject(createResourceActionInjectionToken),
  // The request names neither a pod nor a resource type, so the cluster isn't asked about any
  // object before the editor opens. The YAML is passed on as given; it is not parsed here.
  ask: (request) => ({
    request,
    doing: "opening create resource editor",
    done: `Opened Create Resource editor with YAML in cluster ${request.clusterId}. The user must review and click Create to apply.`,
  }),
});

export const mcpEditResourceToolInjectable = getWindowToolInjectable({
  name: "edit-resource",
  description:
    "Open the YAML editor for a Kubernetes resource. If yaml is provided and the editor is already open, the partial yaml is merged on top of the current editor content. If the editor is not yet open, the yaml is set as the initial draft. When omitted, the live resource definition is loaded for viewing and editing.",
  inputSchema: {
    clusterId: clusterIdArgument,
    resourceType: resourceTypeArgument,
    resourceName: text("The name of the resource to edit"),
    namespace: optionalText("The namespace of the resource (required for namespaced resources)"),
    yaml: optionalText(
      "Optional partial YAML with desired changes. When the editor is already open, merged on top of current content. On first open, set as the initial editor draft. When omitted, the live resource definition is loaded as-is.",
    ),
  },
  getAction: (di) => di.inject(editResourceActionInjectionToken),
  // Type, name and namespace in the request have the object looked up first, so no editor is
  // opened for one that can't be read.
  ask: (request) => {
    const edited = `${request.resourceType}/${request.resourceName}`;
    const opened = `Opened editor for ${edited}`;

    // An empty yaml is worded like an omitted one: the answer then doesn't speak of changes to
    // save. The request itself still carries it unchanged.
    return {
      request,
      doing: `opening editor for ${edited}`,
      done: request.yaml
        ? `${opened} with modified YAML in cluster ${request.clusterId}. The user must review and click Save to apply.`
        : `${opened} in cluster ${request.clusterId}`,
    };
  },
});

export const mcpOpenLogsToolInjectable = getWindowToolInjectable({
  name: "open-logs",
  description:
    "Open the pod logs viewer in the Ostrel dock for a specific container. Shows live-streaming logs from the specified pod container. Requires exact pod name and container name — use kubectl get pods first to resolve these from a higher-level resource like a deployment or statefulset.",
  inputSchema: {
    clusterId: clusterIdArgument,
    podName: text("The name of the pod"),
    namespace: text("The namespace of the pod"),
    containerName: text("The container name within the pod"),
  },
  getAction: (di) => di.inject(openLogsActionInjectionToken),
  // The request carries podName and containerName, so both the pod and its container are checked
  // before the viewer opens. For pod "web" and container "nginx" the texts name "web/nginx".
  ask: (request) => {
    const container = `${request.podName}/${request.containerName}`;

    return {
      request,
      doing: `opening logs for ${container}`,
      done: `Opened logs for ${container} in cluster ${request.clusterId}`,
    };
  },
});

/**
 * The names as a terminal tool receives them, where each may be missing or empty.
 */
type MaybeContainer = {
  readonly podName?: string | undefined;
  readonly namespace?: string | undefined;
  readonly containerName?: string | undefined;
};

/** A container counts when all of its names are given. */
const getTerminalTarget = ({ podName, namespace, containerName }: MaybeContainer) =>
  podName && namespace && containerName
    ? {
        container: { podName, namespace, containerName },
        target: `pod ${podName}/${containerName}`,
      }
    : { container: {}, target: "local shell" };

export const mcpOpenTerminalToolInjectable = getWindowToolInjectable({
  name: "open-terminal",
  description:
    "Open a terminal in the Ostrel dock. IMPORTANT: To exec into a pod, you MUST provide podName, namespace, and containerName — without these, it opens a local cluster shell instead of a pod terminal. Use kubectl get pods first to resolve pod and container names from higher-level resources.",
  inputSchema: {
    clusterId: clusterIdArgument,
    podName: optionalText("The name of the pod to exec into"),
    namespace: optionalText("The namespace of the pod"),
    containerName: optionalText("The container name within the pod"),
  },
  getAction: (di) => di.inject(openTerminalActionInjectionToken),
  ask: ({ clusterId, ...names }) => {
    // With podName "web", namespace "default" and containerName "nginx" the target is "pod
    // web/nginx". If one of them is missing or empty, all three are dropped and the target is
    // "local shell".
    const { container, target } = getTerminalTarget(names);

    // Only a complete set of names gets into the request. For a local shell it holds the clusterId
    // alone, so no object is looked up, and the answer names the target that was really opened.
    return {
      request: { clusterId, ...container },
      doing: "opening terminal",
      done: `Opened terminal (${target}) in cluster ${clusterId}`,
    };
  },
});

export const mcpSendTerminalCommandToolInjectable = getWindowToolInjectable({
  name: "send-terminal-command",
  description:
    "Type a command into a terminal tab in the Ostrel dock. The command text is placed in the terminal but NOT executed — the user must press Enter to run it. If a matching terminal already exists it will be reused, otherwise a new one is created. This is fire-and-forget: the command output is not returned. To target a pod terminal, provide podName, namespace, and containerName — without these, the command is typed into a local cluster shell.",
  inputSchema: {
    clusterId: clusterIdArgument,
    command: text(
      "The command text to type into the terminal (not executed until user presses Enter)",
    ),
    podName: optionalText("The pod name — used to target or create a pod terminal"),
    namespace: optionalText("The namespace of the pod"),
    containerName: optionalText("The container name within the pod"),
  },
  getAction: (di) => di.inject(sendTerminalCommandActionInjectionToken),
  ask: ({ clusterId, command, ...names }) => {
    // Comes before anything else, because a terminal takes a line break as Enter: "ls\n" would run
    // at once, although the client is told that the user has to press Enter.
    if (hasInvisibleCharacter(command)) {
      return {
        refusal:
          "The command must be a single line, without line breaks, control or invisible characters: in a terminal they would run it, or hide a part of it. Nothing was typed.",
      };
    }

    const { container, target } = getTerminalTarget(names);

    // Opening a terminal falls back to the local shell when names are missing, but typing a
    // command must not. With podName "web" and no containerName the command is refused; with a
    // namespace alone it still goes to the local shell, as neither a pod nor a container was
    // meant.
    if (!("podName" in container) && (names.podName || names.containerName)) {
      return {
        refusal:
          "A command for a pod needs its podName, namespace and containerName. Nothing was typed: without them it would run on the user's computer.",
      };
    }

    // The names are taken from the container and not from the input, so the terminal that gets the
    // command is the one named in the answer.
    return {
      request: { clusterId, command, ...container },
      doing: "sending command to terminal",
      done: `Typed command into terminal (${target}) in cluster ${clusterId}. The user must press Enter to execute. Output is visible in the Ostrel dock.`,
    };
  },
});
