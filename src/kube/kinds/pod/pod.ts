/*
 * Models a pod together with its API and store, and declares the tokens by which others inject
 * them. The getters read spec and status on each call, mostly with an empty list or text for what
 * is absent, and the richer ones build on the simpler: the status word, for example, is worked out
 * from phase, reason and conditions. PodApi adds the verbs that only pods have, and PodStore adds
 * lookups by node and owner through store indexes. The declaration after them ties the three
 * together.
 */
import type {
  Affinity,
  Container,
  ContainerStatus,
  PodCondition,
  PodResourceClaim,
  PodSpec,
  PodStatus,
  Probe,
  Toleration,
  Volume,
} from "kubernetes-types/core/v1.d.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { getDefaultSearchFields, KubeObject } from "#kube/api/kube-object.ts";
import { NamespacedKubeObjectStore } from "#kube/stores/namespaced-store.ts";
import { createStoreIndex, getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { getPodStatusText } from "./pod-status-text.ts";
import { PodVerbs } from "./pod-verbs.ts";

export type PodStatusWord = "Evicted" | "Failed" | "Succeeded" | "Running" | "Pending";

export class Pod extends KubeObject<PodSpec, PodStatus> {
  static readonly kind = "Pod";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/pods";

  getContainers(): readonly Container[] {
    return this.spec.containers ?? [];
  }

  getInitContainers(): readonly Container[] {
    return this.spec.initContainers ?? [];
  }

  /** Those that `kubectl debug` has added to the running pod. */
  getEphemeralContainers(): readonly Container[] {
    // The cast lets callers treat them like other containers, but getAllContainers leaves them
    // out.
    return (this.spec.ephemeralContainers ?? []) as readonly Container[];
  }

  getAllContainers(): readonly Container[] {
    return [...this.getContainers(), ...this.getInitContainers()];
  }

  getRunningContainers(): readonly Container[] {
    // Statuses and containers are matched by name, which Kubernetes keeps unique within a pod,
    // init containers included. The result follows the order of getAllContainers, not that of the
    // statuses.
    const running = new Set(
      this.getContainerStatuses()
        .filter(({ state }) => state?.running)
        .map(({ name }) => name),
    );

    return this.getAllContainers().filter(({ name }) => running.has(name));
  }

  /**
   * Statuses of init containers come last; those of ephemeral containers are in neither form.
   */
  getContainerStatuses(includeInit = true): readonly ContainerStatus[] {
    const { containerStatuses = [], initContainerStatuses = [] } = this.status ?? {};

    return includeInit ? [...containerStatuses, ...initContainerStatuses] : containerStatuses;
  }

  /**
   * Init containers don't count here: restarts of 2 and 1 in the main containers and 4 in an init
   * container give 3. `countRestarts` in pod-status-text.ts reckons differently.
   */
  getRestartsCount(): number {
    return this.getContainerStatuses(false).reduce(
      (count, { restartCount }) => count + restartCount,
      0,
    );
  }

  getQosClass(): string {
    return this.status?.qosClass ?? "";
  }

  getReason(): string {
    return this.status?.reason ?? "";
  }

  getPriorityClassName(): string {
    return this.spec.priorityClassName ?? "";
  }

  getRuntimeClassName(): string {
    return this.spec.runtimeClassName ?? "";
  }

  getServiceAccountName(): string {
    return this.spec.serviceAccountName ?? "";
  }

  /** "Running" only once its containers are ready. */
  getStatus(): PodStatusWord {
    const phase = this.getStatusPhase();

    // This comes before the phase, since an evicted pod usually has the phase "Failed" and would
    // be reported as that.
    if (this.getReason() === "Evicted" || phase === "Evicted") {
      return "Evicted";
    }

    if (phase === "Failed" || phase === "Succeeded") {
      return phase;
    }

    // Both conditions must hold: a pod in the phase "Running" whose "Ready" is "False" gives
    // "Pending". So does one with an unknown phase or no status at all.
    const holding = this.getConditionsWithStatus("True");

    return phase === "Running" && holding.includes("Initialized") && holding.includes("Ready")
      ? "Running"
      : "Pending";
  }

  /** What `kubectl get pods` comes closest to. */
  getStatusMessage(): string {
    if (this.getReason() === "Evicted") {
      return "Evicted";
    }

    // Deletion hides the phase here even for a finished pod, for which `getPodStatusText` makes an
    // exception.
    return this.metadata.deletionTimestamp ? "Terminating" : this.getStatusPhase() || "Waiting";
  }

  getStatusPhase(): string | undefined {
    return this.status?.phase;
  }

  getConditions(): readonly PodCondition[] {
    return this.status?.conditions ?? [];
  }

  /** Their types: of those with the status "True", they hold. */
  getConditionsWithStatus(wanted: string): readonly string[] {
    return this.getConditions()
      .filter(({ status }) => status === wanted)
      .map(({ type }) => type);
  }

  getVolumes(): readonly Volume[] {
    return this.spec.volumes ?? [];
  }

  /** The names of those that it mounts. */
  getSecrets(): readonly string[] {
    // Only volumes of the type secret are looked at, not environment variables or projected
    // volumes. A secret mounted by two volumes is named twice.
    return this.getVolumes()
      .map(({ secret }) => secret?.secretName)
      .filter(isDefined);
  }

  getNodeSelectors(): readonly string[] {
    return Object.entries(this.spec.nodeSelector ?? {}).map(([name, value]) => `${name}: ${value}`);
  }

  getTolerations(): readonly Toleration[] {
    return this.spec.tolerations ?? [];
  }

  getAffinity(): Affinity {
    return this.spec.affinity ?? {};
  }

  getAffinityNumber(): number {
    return Object.keys(this.getAffinity()).length;
  }

  hasIssues(): boolean {
    // The phase can stay "Running" while a container waits in "CrashLoopBackOff", so the phase
    // alone doesn't tell.
    return (
      this.getConditions().some(({ type, status }) => type === "Ready" && status !== "True") ||
      this.getContainerStatuses().some(
        ({ state }) => state?.waiting?.reason === "CrashLoopBackOff",
      ) ||
      this.getStatusPhase() !== "Running"
    );
  }

  getLivenessProbe(container: Container): readonly string[] {
    return this.getProbe(container, container.livenessProbe);
  }

  getReadinessProbe(container: Container): readonly string[] {
    return this.getProbe(container, container.readinessProbe);
  }

  getStartupProbe(container: Container): readonly string[] {
    return this.getProbe(container, container.startupProbe);
  }

  /** What it does, and how often, each in a text of its own. */
  getProbe({ ports = [] }: Container, probe: Probe | undefined): readonly string[] {
    if (!probe) {
      return [];
    }

    const { httpGet, exec, tcpSocket } = probe;
    const texts: string[] = [];

    if (httpGet) {
      const { scheme = "HTTP", host = "", path = "" } = httpGet;
      const port = ports.find(({ name }) => name === httpGet.port)?.containerPort ?? httpGet.port;
      texts.push("http-get", `${scheme.toLowerCase()}://${host}:${port}${path}`);
    }

    if (exec?.command) {
      texts.push(`exec [${exec.command.join(" ")}]`);
    }

    if (tcpSocket?.port) {
      // A port given by name is shown by that name, without the lookup that http-get does.
      texts.push(`tcp-socket :${tcpSocket.port}`);
    }

    // These five texts follow for any probe, even if none of the actions above is set.
    return [
      ...texts,
      `delay=${probe.initialDelaySeconds ?? 0}s`,
      `timeout=${probe.timeoutSeconds ?? 0}s`,
      `period=${probe.periodSeconds ?? 0}s`,
      `#success=${probe.successThreshold ?? 0}`,
      `#failure=${probe.failureThreshold ?? 0}`,
    ];
  }

  /** Nothing until it is scheduled. */
  getNodeName(): string | undefined {
    return this.spec.nodeName;
  }

  /** The operating system that it asks for. */
  getSelectedNodeOs(): string | undefined {
    const { nodeSelector = {} } = this.spec;

    // The beta label is the older name of the same label, so it counts only where the current one
    // is absent or empty.
    return nodeSelector["kubernetes.io/os"] || nodeSelector["beta.kubernetes.io/os"] || undefined;
  }

  getIPs(): readonly string[] {
    return (this.status?.podIPs ?? []).map(({ ip }) => ip).filter(isDefined);
  }

  override getSearchFields(): string[] {
    // With the status text among the fields, a search for "CrashLoopBackOff" can find the pods in
    // that state.
    return [...getDefaultSearchFields(this), getPodStatusText(this)];
  }

  getResourceClaims(): readonly PodResourceClaim[] {
    return this.spec.resourceClaims ?? [];
  }

  /** The names of the claims that it uses, also of those that were made for it. */
  getResolvedResourceClaimNames(): readonly string[] {
    // A claim made from a template has its name only in the status. The map leads from the name
    // used within the pod to that of the claim object.
    const made = new Map(
      this.status?.resourceClaimStatuses?.map(({ name, resourceClaimName }) => [
        name,
        resourceClaimName,
      ]),
    );

    // A name in the spec wins; otherwise the status is asked, which gives undefined until the
    // claim is made.
    const names = (this.getResourceClaims() as readonly ResourceClaim[]).map(
      ({ name, resourceClaimName }) => resourceClaimName ?? made.get(name),
    );

    // Drops names not known yet, and names a claim once even if the pod refers to it twice.
    return [...new Set(names.filter(isDefined))];
  }
}

/** With the field that took the place of `source`. */
type ResourceClaim = PodResourceClaim & { readonly resourceClaimName?: string };

/**
 * The `extends` clause runs when the module loads, so Pod must be declared above it.
 */
export class PodApi extends getApiClass(Pod, PodVerbs<Pod>) {}

const findByNode = createStoreIndex((pod: Pod) => [pod.getNodeName()]);

export class PodStore extends NamespacedKubeObjectStore<Pod> {
  getPodsByNode(node: string): readonly Pod[] {
    return findByNode(this, node);
  }

  getPodsByOwnerId(uid: string): readonly Pod[] {
    return getItemsByOwnerId(this, uid);
  }
}

export const podKindBunch = declareNamespacedKind(Pod, {
  ApiClass: PodApi,
  // pod-indexes.ts calls getPodsByNode and getPodsByOwnerId on the injected store, so it has to be
  // a PodStore.
  createStore: (dependencies, api) => new PodStore(dependencies, api),
});
export const podApiInjectionToken = podKindBunch.apiInjectionToken;
export const podStoreInjectionToken = podKindBunch.storeInjectionToken;
export const podsInjectionToken = podKindBunch.consumables.resourcesInjectionToken;
export const getPodInjectionToken = podKindBunch.getResourceInjectionToken;
export const isPod = podKindBunch.isOfKind;

/** `pods.filter(podUsesClaim(claim))` */
export const podUsesClaim =
  (claim: KubeObject) =>
  (pod: Pod): boolean =>
    pod.getNs() === claim.getNs() &&
    pod
      .getVolumes()
      .some(({ persistentVolumeClaim }) => persistentVolumeClaim?.claimName === claim.getName());
