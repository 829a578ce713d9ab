/*
 * Renders the details of one container of a pod, from its state and image down to its resources.
 * The container's spec and its status are separate in Kubernetes, so the status is first looked up
 * by name, and the rows that need it are left out when there is none. That lets the same view
 * serve pods built from a template, which have never run. Ports, environment and metrics are left
 * to their own components, which get the pod or its namespace along with the cluster.
 */
import type { ContainerState, ContainerStatus } from "kubernetes-types/core/v1.d.ts";
import { podDetailsContainerInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { DrawerItem, DrawerSubTitle, ExpandableDrawerItem } from "#ui/components/drawer/rows.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { PodStatusBrick } from "#ui/components/indicators/status-bricks.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { ContainerEnvironment } from "./container-environment.tsx";
import { ContainerMetrics, PodContainerPort } from "./contributed-parts.tsx";

/** A container of a pod, with what it runs and how it does. */
export const PodContainer = replaceable(podDetailsContainerInjectionToken, (props) => {
  const { pod, container, clusterId, tabId } = props;
  // Statuses of ephemeral containers are kept in a list of their own in the pod's status, so they
  // are appended before the search. Matching by name suffices because names of containers are
  // unique within a pod. The result is undefined for a container that has no status yet.
  const status = [
    ...pod.getContainerStatuses(),
    ...(pod.status?.ephemeralContainerStatuses ?? []),
  ].find(({ name }) => name === container.name);
  // Decides on metrics below: an init container gets them only while it runs, since it normally
  // ends before the others start, whereas another container gets them as soon as it has a status,
  // even if it waits or has ended.
  const isInitContainer = pod.getInitContainers().some(({ name }) => name === container.name);
  // Ports and mounts default to empty lists so that their lengths can be read. `command` and
  // `args` stay undefined when not given, which leaves out their rows.
  const { imagePullPolicy, ports = [], volumeMounts = [], command, args, resources } = container;

  // Kubernetes may report `lastState` as an empty object, so its keys are counted instead of
  // testing whether it exists. The pull policy is shown only where it differs from "IfNotPresent".
  // Keys of ports include the protocol, because one number may be open for both TCP and UDP.
  return (
    <Div>
      <DrawerSubTitle $flex={{ verticalAlign: "center", gap: "xs" }}>
        {status && <PodStatusBrick pod={pod} container={container.name} />}
        {container.name}
      </DrawerSubTitle>
      {(status?.state?.running || (status && !isInitContainer)) && (
        <ContainerMetrics
          pod={pod}
          container={container.name}
          clusterId={clusterId}
          tabId={tabId}
        />
      )}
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
          {ports.map((port) => (
            <PodContainerPort
              key={`${port.containerPort}/${port.protocol}`}
              pod={pod}
              port={port}
              clusterId={clusterId}
            />
          ))}
        </DrawerItem>
      )}
      <ContainerEnvironment
        container={container}
        namespace={pod.getNs()}
        clusterId={clusterId}
        podCreationTimestamp={pod.metadata.creationTimestamp}
      />
      {volumeMounts.length > 0 && (
        <ExpandableDrawerItem
          name="Mounts"
          isExpandable={volumeMounts.length > 1}
          collapsedContent={`${volumeMounts.length} Mounts`}
        >
          {volumeMounts.map(({ name, mountPath, readOnly }) => (
            <div key={mountPath}>
              {mountPath}{" "}
              <Span $color="textMuted">
                from {name} ({readOnly ? "ro" : "rw"})
              </Span>
            </div>
          ))}
        </ExpandableDrawerItem>
      )}
      <ProbeRow name="Liveness" labels={pod.getLivenessProbe(container)} />
      <ProbeRow name="Readiness" labels={pod.getReadinessProbe(container)} />
      <ProbeRow name="Startup" labels={pod.getStartupProbe(container)} />
      {command && <DrawerItem name="Command">{command.join(" ")}</DrawerItem>}
      {args && <DrawerItem name="Arguments">{args.join(" ")}</DrawerItem>}
      <DrawerItem name="Requests">{describeResources(resources?.requests)}</DrawerItem>
      <DrawerItem name="Limits">{describeResources(resources?.limits)}</DrawerItem>
    </Div>
  );
});

/**
 * Without labels this gives false, which React renders as nothing, so a probe that is not set
 * leaves no empty row.
 */
const ProbeRow = ({
  name,
  labels,
}: {
  readonly name: string;
  readonly labels: readonly string[];
}) => labels.length > 0 && <DrawerItem name={name}>{toBadges(labels)}</DrawerItem>;

/**
 * The defaults work for each resource on its own and for a missing argument: `{ cpu: "100m" }`
 * gives "CPU: 100m, Memory: —", and undefined gives a dash for both. Other resources, such as
 * ephemeral storage, are not listed.
 */
const describeResources = ({ cpu = "—", memory = "—" }: Readonly<Record<string, string>> = {}) =>
  `CPU: ${cpu}, Memory: ${memory}`;

/** How a container does, or did before it was started anew. */
const State = ({
  state: { running, waiting, terminated } = {},
  status,
}: {
  /**
   * Kubernetes sets at most one of the three members, so one of the blocks below is rendered.
   * Undefined turns into an empty object, for which none is.
   */
  readonly state: ContainerState | undefined;
  /**
   * Given for the current state only. Leaving it out for the last state keeps the readiness and
   * the number of restarts, which belong to the present, from being shown there. A count of 2 adds
   * " (2 restarts)" and 0 adds nothing.
   */
  readonly status?: ContainerStatus;
}) => (
  <>
    {running && (
      <>
        <StatusText status="running" />
        {status && (status.ready ? ", ready" : ", not ready")} for{" "}
        <ReactiveDuration timestamp={running.startedAt} />
      </>
    )}
    {waiting && (
      <>
        <StatusText status="waiting" />
        {waiting.reason && ": "}
        <StatusText status={waiting.reason ?? ""} />{" "}
        <Span $color="textMuted">{waiting.message}</Span>
      </>
    )}
    {terminated && (
      <>
        <StatusText status="terminated" />: <StatusText status={terminated.reason ?? ""} /> (exit
        code {terminated.exitCode}) <ReactiveDuration timestamp={terminated.finishedAt} /> ago{" "}
        <Span $color="textMuted">{terminated.message}</Span>
      </>
    )}
    {status && status.restartCount > 0 && ` (${status.restartCount} restarts)`}
  </>
);
