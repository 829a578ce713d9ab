import type { Container, ContainerState, ContainerStatus } from "kubernetes-types/core/v1.d.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { DrawerItem, DrawerItemLabels, DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { PodStatusBrick } from "#ui/components/indicators/status-bricks.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, Span } from "#ui/elements/elements.ts";

/** A container of a pod, with what it runs and how it does. */
export const PodContainer = ({
  pod,
  container,
}: ClusterTab & { readonly pod: Pod; readonly container: Container }) => {
  const status = pod.getContainerStatuses().find(({ name }) => name === container.name);
  const { imagePullPolicy, ports = [], volumeMounts = [], command, args, resources } = container;

  return (
    <Div>
      <DrawerSubTitle $flex={{ verticalAlign: "center", gap: "xs" }}>
        <PodStatusBrick pod={pod} container={container.name} />
        {container.name}
      </DrawerSubTitle>
      {status && (
        <DrawerItem name="Status">
          <State state={status.state} status={status} />
        </DrawerItem>
      )}
      {Object.keys(status?.lastState ?? {}).length > 0 && (
        <DrawerItem name="Last Status">
          <State state={status?.lastState} />
        </DrawerItem>
      )}
      <DrawerItem name="Image">
        <Badge label={container.image} $tooltip={status?.imageID} />
      </DrawerItem>
      {imagePullPolicy && imagePullPolicy !== "IfNotPresent" && (
        <DrawerItem name="ImagePullPolicy">{imagePullPolicy}</DrawerItem>
      )}
      {ports.length > 0 && (
        <DrawerItem name="Ports">
          {ports
            .map(({ name, containerPort, protocol = "TCP" }) =>
              [name, `${containerPort}/${protocol}`].filter(Boolean).join(": "),
            )
            .join(", ")}
        </DrawerItem>
      )}
      {volumeMounts.length > 0 && (
        <DrawerItem name="Mounts">
          {volumeMounts.map(({ name, mountPath, readOnly }) => (
            <div key={mountPath}>
              {mountPath}{" "}
              <Span $color="textMuted">
                from {name} ({readOnly ? "ro" : "rw"})
              </Span>
            </div>
          ))}
        </DrawerItem>
      )}
      <DrawerItemLabels name="Liveness" labels={pod.getLivenessProbe(container)} />
      <DrawerItemLabels name="Readiness" labels={pod.getReadinessProbe(container)} />
      <DrawerItemLabels name="Startup" labels={pod.getStartupProbe(container)} />
      {command && <DrawerItem name="Command">{command.join(" ")}</DrawerItem>}
      {args && <DrawerItem name="Arguments">{args.join(" ")}</DrawerItem>}
      <DrawerItem name="Requests">{describeResources(resources?.requests)}</DrawerItem>
      <DrawerItem name="Limits">{describeResources(resources?.limits)}</DrawerItem>
    </Div>
  );
};

const describeResources = ({ cpu = "—", memory = "—" }: Readonly<Record<string, string>> = {}) =>
  `CPU: ${cpu}, Memory: ${memory}`;

const State = ({
  state: { running, waiting, terminated } = {},
  status,
}: {
  readonly state: ContainerState | undefined;
  readonly status?: ContainerStatus;
}) => {
  if (running) {
    return (
      <>
        <Span $color={status?.ready ? "success" : "warning"}>
          running{status && (status.ready ? ", ready" : ", not ready")}
        </Span>{" "}
        for <ReactiveDuration timestamp={running.startedAt} />
        {status && status.restartCount > 0 && `, ${status.restartCount} restarts`}
      </>
    );
  }

  if (waiting) {
    return (
      <>
        <Span $color="warning">waiting: {waiting.reason}</Span> {waiting.message}
      </>
    );
  }

  return (
    terminated && (
      <>
        terminated: {terminated.reason} (exit code {terminated.exitCode}){" "}
        <ReactiveDuration timestamp={terminated.finishedAt} /> ago {terminated.message}
      </>
    )
  );
};
