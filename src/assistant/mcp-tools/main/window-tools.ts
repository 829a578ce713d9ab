/*
 * Defines the tools with which an MCP client puts something in front of the user: editors, logs,
 * terminals, resource details and lists. A handler gets its action from the container, builds the
 * request and two texts, and passes them to askWindowInjectable, which has the action run, reports
 * the call and turns the outcome into a result for the client. The terminal tools first settle
 * whether a pod or a local shell is meant. What a client gets back tells that something was opened
 * or typed, not what the user then did with it.
 */
import * as z from "zod";
import {
  createResourceActionInjectionToken,
  type DockToolAction,
  editResourceActionInjectionToken,
  hasControlCharacter,
  openLogsActionInjectionToken,
  openResourceDetailsChannel,
  openTerminalActionInjectionToken,
  sendTerminalCommandActionInjectionToken,
  showResourceTabChannel,
} from "#assistant/dock-tools/contracts.ts";
import { getActionOfApplicationWindowInjectionToken } from "#assistant/dock-tools/main/contracts.ts";
import {
  getErrorResult,
  getMcpTool,
  getTextResult,
  type McpToolResult,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { getClusterIdSchema, tellOfCallInjectable } from "./call-clusters.ts";

// What puts something in front of the user

const clusterId = getClusterIdSchema("The ID of the cluster");

/**
 * These two helpers only describe an argument for the client; they do not check its content, so an
 * empty text passes and the handlers have to cope with it.
 */
const text = (description: string) => z.string().describe(description);
const optionalText = (description: string) => z.string().optional().describe(description);

/**
 * Shared by the tools that name a resource type. Any text passes the schema, whether or not the
 * cluster knows such a type.
 */
const resourceType = text("The plural resource type name (e.g. 'pods', 'deployments', 'services')");

/** Has the window act, and tells the client what came of it. */
export const askWindowInjectable = make(
  "ask-window-for-mcp-tool",
  (di) =>
    async <Request extends { readonly clusterId: string }>({
      tool,
      action,
      request,
      /** "opening logs for web/nginx" */
      doing,
      done,
      counted = {},
    }: {
      /**
       * The name of the calling tool, used both at the start of the log lines and in the report of
       * the call, so it should match the name the tool is registered under.
       */
      readonly tool: string;
      /**
       * Resolves to a result that is either ok or carries an error. A rejection is not caught here
       * and goes on to whoever called the handler.
       */
      readonly action: DockToolAction<Request>;
      readonly request: Request;
      /**
       * Completed in the log by the cluster, as in "[MCP] open-logs: opening logs for web/nginx in
       * cluster some-cluster", so it should not name the cluster itself.
       */
      readonly doing: string;
      /**
       * Sent to the client word for word on success, so unlike the text for the log it has to name
       * the cluster itself.
       */
      readonly done: string;
      /**
       * Extra facts for the report of a successful call. They are not added when the call fails,
       * and tools without a resource type leave them out.
       */
      readonly counted?: { readonly resourceType?: string };
    }): Promise<McpToolResult> => {
      const tellOfCall = di.inject(tellOfCallInjectable);
      // Logged before the action runs, so that an attempt leaves a trace even when it fails or
      // does not come back.
      di.inject(logInfoInjectionToken)(`[MCP] ${tool}: ${doing} in cluster ${request.clusterId}`);
      const outcome = await action(request);

      if (outcome.isOk) {
        // The id reported here is read from the metadata of the cluster, not copied from the
        // request. The lookup waits until the action has succeeded, because a failed call may have
        // named a cluster that does not exist.
        tellOfCall({
          tool,
          clusterId: di.inject(clusterMetadataInjectionToken, request.clusterId).get("id"),
          success: true,
          ...counted,
        });

        return getTextResult(done);
      }

      // Carries no cluster id, since the error may be that there is no such cluster; the kind of
      // error is reported instead.
      tellOfCall({ tool, success: false, errorKind: outcome.error });

      // Only this error has a text of its own. Whatever else an action returns as an error is told
      // as an unknown cluster below, so a new kind of error needs its own branch before that
      // point.
      if (outcome.error === "no-application-window") {
        return getErrorResult("The application window of Ostrel is not open.");
      }

      di.inject(logErrorInjectionToken)(`[MCP] ${tool}: cluster not found: ${request.clusterId}`);

      return getErrorResult(`Cluster not found: ${request.clusterId}`);
    },
);

export const mcpCreateResourceToolInjectable = getInjectable({
  id: "mcp-tool-create-resource",
  injectionToken: mcpToolInjectionToken,
  // The container is kept by the handler, which looks up the action anew at each call and not when
  // the tool is made.
  instantiate: (di) =>
    getMcpTool({
      name: "create-resource",
      description:
        "Open the Create Resource editor in the Ostrel dock with the provided YAML pre-filled. The user must review and click Create to apply. This does NOT create the resource directly.",
      inputSchema: { clusterId, yaml: text("The YAML content to pre-fill in the editor") },
      // The request goes to the action as it came, with the cluster id and the YAML. The text for
      // the client says that nothing is applied yet, so that the client does not take an open
      // editor for a created resource.
      handler: (request) =>
        di.inject(askWindowInjectable)({
          tool: "create-resource",
          action: di.inject(createResourceActionInjectionToken),
          request,
          doing: "opening create resource editor",
          done: `Opened Create Resource editor with YAML in cluster ${request.clusterId}. The user must review and click Create to apply.`,
        }),
    }),
});

export const mcpEditResourceToolInjectable = getInjectable({
  id: "mcp-tool-edit-resource",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "edit-resource",
      description:
        "Open the YAML editor for a Kubernetes resource. If yaml is provided and the editor is already open, the partial yaml is merged on top of the current editor content. If the editor is not yet open, the yaml is set as the initial draft. When omitted, the live resource definition is loaded for viewing and editing.",
      inputSchema: {
        clusterId,
        resourceType,
        resourceName: text("The name of the resource to edit"),
        namespace: optionalText(
          "The namespace of the resource (required for namespaced resources)",
        ),
        yaml: optionalText(
          "Optional partial YAML with desired changes. When the editor is already open, merged on top of current content. On first open, set as the initial editor draft. When omitted, the live resource definition is loaded as-is.",
        ),
      },
      // The request is passed on whole, so the YAML reaches the action also when it is empty. Only
      // the text for the client depends on it: an empty YAML is told like a missing one, without
      // the reminder that the user has to save.
      handler: (request) => {
        const edited = `${request.resourceType}/${request.resourceName}`;
        // The common start of both texts for the client; the endings differ by whether there is
        // YAML to save.
        const opened = `Opened editor for ${edited}`;

        return di.inject(askWindowInjectable)({
          tool: "edit-resource",
          action: di.inject(editResourceActionInjectionToken),
          request,
          doing: `opening editor for ${edited}`,
          done: request.yaml
            ? `${opened} with modified YAML in cluster ${request.clusterId}. The user must review and click Save to apply.`
            : `${opened} in cluster ${request.clusterId}`,
          counted: { resourceType: request.resourceType },
        });
      },
    }),
});

export const mcpOpenLogsToolInjectable = getInjectable({
  id: "mcp-tool-open-logs",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "open-logs",
      description:
        "Open the pod logs viewer in the Ostrel dock for a specific container. Shows live-streaming logs from the specified pod container. Requires exact pod name and container name — use kubectl get pods first to resolve these from a higher-level resource like a deployment or statefulset.",
      inputSchema: {
        clusterId,
        podName: text("The name of the pod"),
        namespace: text("The namespace of the pod"),
        containerName: text("The container name within the pod"),
      },
      // The names are required by the schema here, so there is no falling back to something else
      // as with the terminal tools.
      handler: (request) => {
        // For the pod web and the container nginx this gives web/nginx. The namespace is left out
        // of the texts but is part of the request.
        const container = `${request.podName}/${request.containerName}`;

        return di.inject(askWindowInjectable)({
          tool: "open-logs",
          action: di.inject(openLogsActionInjectionToken),
          request,
          doing: `opening logs for ${container}`,
          done: `Opened logs for ${container} in cluster ${request.clusterId}`,
        });
      },
    }),
});

/**
 * What is left of the input of a terminal tool once the cluster id and any command are taken out.
 * Fields may be missing or empty, and getTerminalTarget treats both alike: web and shop with an
 * empty container name give no container and the target "local shell". The names that were given
 * are then dropped, so a request holds three names or none.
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

export const mcpOpenTerminalToolInjectable = getInjectable({
  id: "mcp-tool-open-terminal",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "open-terminal",
      description:
        "Open a terminal in the Ostrel dock. IMPORTANT: To exec into a pod, you MUST provide podName, namespace, and containerName — without these, it opens a local cluster shell instead of a pod terminal. Use kubectl get pods first to resolve pod and container names from higher-level resources.",
      inputSchema: {
        clusterId,
        podName: optionalText("The name of the pod to exec into"),
        namespace: optionalText("The namespace of the pod"),
        containerName: optionalText("The container name within the pod"),
      },
      // The cluster id is renamed because clusterId already stands for the schema in this module.
      // The rest holds just the names of the container.
      handler: ({ clusterId: id, ...names }) => {
        // Both values come from one decision, so the text for the client names the same kind of
        // terminal that the request asks for.
        const { container, target } = getTerminalTarget(names);

        return di.inject(askWindowInjectable)({
          tool: "open-terminal",
          action: di.inject(openTerminalActionInjectionToken),
          request: { clusterId: id, ...container },
          doing: "opening terminal",
          done: `Opened terminal (${target}) in cluster ${id}`,
        });
      },
    }),
});

export const mcpSendTerminalCommandToolInjectable = getInjectable({
  id: "mcp-tool-send-terminal-command",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "send-terminal-command",
      description:
        "Type a command into a terminal tab in the Ostrel dock. The command text is placed in the terminal but NOT executed — the user must press Enter to run it. If a matching terminal already exists it will be reused, otherwise a new one is created. This is fire-and-forget: the command output is not returned. To target a pod terminal, provide podName, namespace, and containerName — without these, the command is typed into a local cluster shell.",
      inputSchema: {
        clusterId,
        command: text(
          "The command text to type into the terminal (not executed until user presses Enter)",
        ),
        podName: optionalText("The pod name — used to target or create a pod terminal"),
        namespace: optionalText("The namespace of the pod"),
        containerName: optionalText("The container name within the pod"),
      },
      handler: async ({ clusterId: id, command, ...names }) => {
        // Has to come before anything is passed on: the command is meant to wait for the user to
        // press Enter, and a line break within it would act as that key. A refused command is
        // neither logged nor reported through tellOfCall, since askWindowInjectable is not
        // reached.
        if (hasControlCharacter(command)) {
          return getErrorResult(
            "The command must be a single line, without line breaks or other control characters: in a terminal they would run it. Nothing was typed.",
          );
        }

        // The names are weighed just as for opening a terminal, so the same input points both
        // tools at the same kind of shell.
        const { container, target } = getTerminalTarget(names);

        return di.inject(askWindowInjectable)({
          tool: "send-terminal-command",
          action: di.inject(sendTerminalCommandActionInjectionToken),
          request: { clusterId: id, command, ...container },
          doing: "sending command to terminal",
          done: `Typed command into terminal (${target}) in cluster ${id}. The user must press Enter to execute. Output is visible in the Ostrel dock.`,
        });
      },
    }),
});

export const mcpOpenResourceDetailsToolInjectable = getInjectable({
  id: "mcp-tool-open-resource-details",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "open-resource-details",
      description:
        "Open the details panel for one specific Kubernetes resource in Ostrel when the user wants to inspect a known object such as a particular pod, deployment, service, or node. Use this after the target resource is already identified by name. Prefer show-resource-tab when the goal is to browse or filter a resource list instead of opening one object directly.",
      inputSchema: {
        clusterId,
        resourceType,
        resourceName: text("The name of the resource to show details for"),
        namespace: optionalText(
          "The namespace of the resource (required for namespaced resources)",
        ),
      },
      handler: (request) => {
        const shown = `${request.resourceType}/${request.resourceName}`;

        // There is no token for this action alone. It is made from the channel, while the editor,
        // log and terminal tools inject a ready action.
        return di.inject(askWindowInjectable)({
          tool: "open-resource-details",
          action: di.inject(getActionOfApplicationWindowInjectionToken)(openResourceDetailsChannel),
          request,
          doing: `opening ${shown}`,
          done: `Opened details for ${shown} in cluster ${request.clusterId}`,
          counted: { resourceType: request.resourceType },
        });
      },
    }),
});

export const mcpShowResourceTabToolInjectable = getInjectable({
  id: "mcp-tool-show-resource-tab",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getMcpTool({
      name: "show-resource-tab",
      description:
        "Open a Kubernetes resource list view in Ostrel for browsing a resource type such as pods, deployments, or services in a cluster. Use this when the user wants to explore, scan, or filter a collection of resources, optionally within one namespace. Prefer open-resource-details when the user already knows the exact resource name and wants one object's details panel.",
      inputSchema: {
        clusterId,
        resourceType,
        namespace: optionalText("Optional namespace to filter by"),
      },
      // The namespace is optional and goes along in the request; the texts name just the type, so
      // the client is not told whether a filter was set.
      handler: (request) =>
        di.inject(askWindowInjectable)({
          tool: "show-resource-tab",
          action: di.inject(getActionOfApplicationWindowInjectionToken)(showResourceTabChannel),
          request,
          doing: `navigating to ${request.resourceType}`,
          done: `Navigated to ${request.resourceType} view in cluster ${request.clusterId}`,
          counted: { resourceType: request.resourceType },
        }),
    }),
});
