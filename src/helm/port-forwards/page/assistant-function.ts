/*
 * Lets the assistant propose a port forward by opening the port forwarding dialog with its values
 * filled in. The call ends once the dialog is requested; the saving, starting and opening in the
 * browser happen later, in the `onSubmit` that the dialog calls. That callback works on the store
 * of the given cluster and reports a failed start as a notification.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { expectKnownClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  openPortForwardDialogInjectionToken,
  openPortForwardInjectionToken,
  type PortForwardTarget,
  portForwardStoreInjectionToken,
  showErrorPortForwardingNotificationInjectionToken,
} from "../contracts.ts";
import { describeFailedStart } from "./failed-start.ts";

type Input = PortForwardTarget & {
  readonly clusterId: string;
  readonly localPort?: number;
  readonly protocol?: string;
};

export const openPortForwardDialogFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<Input>()("open-port-forward-dialog"),
  offeredIn: "every-conversation",
  description:
    "Opens Ostrel's port forwarding dialog for a port of a pod or a service, so the user picks the local port and whether to open the browser, and starts the forward themselves. Use it to propose a port forward rather than start one; start-port-forward starts one without asking. Resolves once the dialog is shown, before the user decides. Fails when Ostrel knows no such cluster.",
  inputDescription: [
    "`clusterId` (string): the Ostrel cluster id.",
    '`kind` (string): "pod" or "service".',
    "`namespace` (string).",
    "`name` (string): the pod or the service.",
    "`port` (number): the port of the pod or service to forward.",
    "`localPort` (number, optional): the local port to propose; any free port when left out.",
    '`protocol` (string, optional): "http" or "https", for the address the browser opens; "http" when left out.',
  ].join(" "),
  inputSchema: {
    required: ["clusterId", "kind", "namespace", "name", "port"],
    properties: {
      clusterId: { type: "string" },
      kind: { enum: ["pod", "service"] },
      namespace: { type: "string" },
      name: { type: "string" },
      port: { type: "number" },
      localPort: { type: "number" },
      protocol: { enum: ["http", "https"] },
    },
  },
  outputDescription: "Nothing. Resolves once the dialog is shown.",
  invoke: {
    consumptions: [
      expectKnownClusterInjectionToken,
      openPortForwardDialogInjectionToken,
      openPortForwardInjectionToken,
      portForwardStoreInjectionToken,
      showErrorPortForwardingNotificationInjectionToken,
    ],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, localPort = 0, protocol = "http", ...target }) => {
        // Has to come before the dialog: when this rejects, the call fails and no dialog is opened
        // for a cluster that isn't known.
        await di.inject(expectKnownClusterInjectionToken)(clusterId);

        di.inject(openPortForwardDialogInjectionToken)()({
          clusterId,
          portForward: { ...target, forwardPort: localPort, protocol },
          openInBrowser: true,
          // Runs after the assistant has had its answer, so what goes wrong here can be told to
          // the user only, not to the assistant.
          onSubmit: async ({ desiredPort, openInBrowser, portForward }) => {
            const store = di.inject(portForwardStoreInjectionToken)(clusterId);
            // A forward that is saved for this target already is modified instead of added a
            // second time. An empty local port field arrives as NaN, which `|| 0` turns into 0,
            // for any free port.
            const saved = await store.findPortForward(target);
            const changed = saved
              ? await store.modify(portForward, desiredPort || 0)
              : await store.add({ ...portForward, forwardPort: desiredPort || 0 });
            // What comes back can be Disabled, for which one start is tried. A forward with
            // another status is taken to be running and isn't started again.
            const started = changed.status === "Disabled" ? await store.start(changed) : changed;

            // Still being Disabled after that start counts as the failure, and the browser is then
            // left alone. `target` carries no local port, so the message says "the local port"
            // without a number.
            if (started.status === "Disabled") {
              di.inject(showErrorPortForwardingNotificationInjectionToken)(clusterId)(
                describeFailedStart(store, target),
              );
            } else if (openInBrowser) {
              await di.inject(openPortForwardInjectionToken)()(started);
            }
          },
        });
      },
  },
});
