/*
 * Derives the images of a cluster from its pods and joins each with the scan results of its
 * registry and of the operator. A change of pods recomputes the images, and unchanged ones keep
 * their objects. Each image carries computed values that call back into this store, so its state
 * follows the report stores and the set of running scans. The store also starts scans by the
 * registry and finds the login for an image among the pull secrets of its pods.
 */
import { isEqual } from "es-toolkit";
import { comparer, computed, observable, runInAction } from "mobx";
import { base64 } from "#core/utilities/parsers/base64.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  isKeyOfRegistry,
  type ParsedImageName,
  type PullCredentials,
  Vulnerability,
} from "#dashboards/registries/contracts.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { Secret } from "#kube/kinds/secret/secret.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { NamespacedKubeObjectStoreDependencies } from "#kube/stores/namespaced-store.ts";
import { FollowingStore, type Sources } from "./fake-stores.ts";
import { getImagesOfPods } from "./images-of-pods.ts";
import {
  type ExposedSecretState,
  nothingKnown,
  type OciImage,
  type ScanStatus,
  type VulnerabilityState,
} from "./oci-image.ts";
import type { RegistryVulnerabilityStore } from "./registry-vulnerabilities.ts";
import {
  getStatusWithoutReports,
  type OperatorExposedSecretStore,
  type OperatorVulnerabilityStore,
  type ScannedImage,
} from "./report-stores.ts";
import { countSeverities, getHighestSeverity } from "./severities.ts";

type Dependencies = NamespacedKubeObjectStoreDependencies & {
  readonly podStore: BaseKubeObjectStore<Pod>;
  readonly nodeStore: BaseKubeObjectStore<Node>;
  readonly secretStore: BaseKubeObjectStore<Secret>;
  readonly trivyOperatorStore: OperatorVulnerabilityStore;
  readonly operatorExposedSecretStore: OperatorExposedSecretStore;
  readonly registryVulnerabilityStore: RegistryVulnerabilityStore;
  readonly parseImageName: (reference: string) => ParsedImageName;
  readonly hasOperator: Reactive<boolean>;
  readonly subscribeStores: Sources["subscribeStores"];
};

/** The images of a cluster's pods, with what is known to be wrong with them. */
export class OciImageStore extends FollowingStore<OciImage> {
  readonly #dependencies: Dependencies;
  /** The ids of those that their registry is being asked about. */
  readonly #scanning = observable.set<string>();
  /**
   * Shared by makeItems and the digests below, so that the pods are gone through once for both.
   */
  readonly #imagesOfAllPods = computed(() =>
    this.getImagesOfPods(this.#dependencies.podStore.items),
  );
  /**
   * Each run makes a new set. The structural comparison keeps what depends on it from running
   * again while the digests stay the same.
   */
  readonly #digests = computed(
    () => new Set(this.#imagesOfAllPods.get().map(({ metadata }) => metadata.digest)),
    { equals: comparer.structural },
  );

  constructor(dependencies: Dependencies, api: KubeApi<OciImage>) {
    const {
      podStore,
      nodeStore,
      trivyOperatorStore,
      operatorExposedSecretStore,
      hasOperator,
      subscribeStores,
    } = dependencies;

    // These closures use the local names, because private fields do not exist until super has
    // returned. For the same reason makeItems must not be called while super runs.
    super(dependencies, api, {
      needed: computed(() => [podStore]),
      helpful: computed(() => [
        ...(nodeStore.mayBeListed ? [nodeStore] : []),
        ...(hasOperator.get() ? [trivyOperatorStore, operatorExposedSecretStore] : []),
      ]),
      subscribeStores,
    });
    this.#dependencies = dependencies;
  }

  protected makeItems(): readonly OciImage[] {
    return this.#imagesOfAllPods.get();
  }

  /**
   * Works for any selection of pods, and the images then name just these as owners. Where that
   * differs from the image held for the whole cluster, a new object is made.
   */
  getImagesOfPods(pods: readonly Pod[]): readonly OciImage[] {
    const { nodeStore, parseImageName } = this.#dependencies;
    const platforms = new Map(nodeStore.items.map((node) => [node.getName(), getPlatform(node)]));

    return getImagesOfPods(pods, parseImageName, (name) => platforms.get(name)).map((image) =>
      this.#keepOrPrepare(image),
    );
  }

  /** Pods change all the time, and their images hardly ever. */
  #keepOrPrepare(image: OciImage): OciImage {
    const held = this.itemsState.get(image.selfLink);

    // Returning the held object keeps its identity and its computed values. A new one would make
    // everything that shows it start over with each change of a pod.
    if (held && isEqual(held.metadata, image.metadata) && isEqual(held.spec, image.spec)) {
      return held;
    }

    // Tells whether a digest belongs to another image that pods run. If they run aa and bb, the
    // image aa answers true for bb, but false for aa and for a cc that no pod runs.
    image.isOtherImage = (digest) =>
      digest !== undefined && digest !== image.metadata.digest && this.#digests.get().has(digest);
    // Worked out when first read, so images that nobody looks at cost no search through the
    // reports.
    image.vulnerabilities = computed(() => this.getVulnerabilitiesForImage(image));
    image.exposedSecrets = computed(() => this.getExposedSecretsForImage(image));

    return image;
  }

  getVulnerabilitiesForImage(image: OciImage): VulnerabilityState {
    const { trivyOperatorStore, registryVulnerabilityStore } = this.#dependencies;
    const imageId = image.getId();

    // While the registry is being asked, earlier results are held back too, those of the operator
    // included.
    if (this.#scanning.has(imageId)) {
      return { ...nothingKnown, status: "scanning" };
    }

    // A match by digest wins over a newer result without one; among equals the later scan date
    // wins. If a date is missing, the comparison gives 0, and as the sort is stable the registry's
    // result stays first.
    const [best] = [
      registryVulnerabilityStore.getVulnerabilitiesByImage(image),
      trivyOperatorStore.getVulnerabilitiesByImage(image),
    ]
      .filter(isDefined)
      .toSorted(compareResults);

    if (!best) {
      return { ...nothingKnown, status: this.#getStatusWithout(trivyOperatorStore) };
    }

    const { counts, vulnerabilities, scanDate, scanner, source, imageMatch } = best;

    return {
      status: "scanned",
      counts,
      highestSeverity: getHighestSeverity(counts),
      records: vulnerabilities,
      // There are thousands, and few are looked at.
      get items() {
        // Each read builds all objects again, and copying the state by spreading it would be such
        // a read. For counts or plain data, use the fields beside it.
        return vulnerabilities.map((record) => new Vulnerability({ ...record, image: imageId }));
      },
      scanDate,
      scanner,
      source,
      imageMatch,
    };
  }

  /**
   * An empty list still means that a report was found, so the status is "scanned" with no secrets.
   * Just a missing list leads to the status without reports.
   */
  getExposedSecretsForImage(image: OciImage): ExposedSecretState {
    const { operatorExposedSecretStore } = this.#dependencies;
    const found = operatorExposedSecretStore.getExposedSecretsByImage(image);

    return {
      status: found ? "scanned" : this.#getStatusWithout(operatorExposedSecretStore),
      counts: countSeverities(found ?? []),
      items: found ?? [],
    };
  }

  /**
   * Without an operator no report can be expected from it, so nothing can be said. With one, the
   * state of its report store decides.
   */
  #getStatusWithout(reports: BaseKubeObjectStore): ScanStatus {
    return this.#dependencies.hasOperator.get() ? getStatusWithoutReports([reports]) : "unknown";
  }

  getPlatformsForImage({ metadata }: OciImage): readonly string[] {
    return metadata.platforms;
  }

  /**
   * Empty values are turned away first, because images whose name could not be parsed have an
   * empty registry and would match an empty repository.
   */
  getByRepositoryTag(repository: string, tag: string): OciImage | undefined {
    return repository && tag
      ? this.items.find(({ metadata }) => metadata.registry === repository && metadata.tag === tag)
      : undefined;
  }

  /** Has the registry of an image tell what it has found in it. */
  async updateItem(image: OciImage): Promise<OciImage> {
    const id = image.getId();
    runInAction(() => this.#scanning.add(id));

    try {
      // The login is passed as a function, so secrets are read only if the registry store calls
      // for it.
      await this.#dependencies.registryVulnerabilityStore.load({
        name: id,
        getImagePullCredentials: (imageId) => this.getImagePullCredentials(imageId),
      });
    } finally {
      // Runs on failure as well, or the image would stay at "scanning" for good. The error itself
      // still reaches the caller.
      runInAction(() => this.#scanning.delete(id));
    }

    return image;
  }

  async updateItemById(id: string): Promise<OciImage | undefined> {
    const image = this.getById(id);

    return image && this.updateItem(image);
  }

  /** The first pull secret of the image's pods that has a login for its registry. */
  async getImagePullCredentials(imageId: string): Promise<PullCredentials | undefined> {
    const { secretStore, parseImageName } = this.#dependencies;
    const named = this.getById(imageId)?.spec.imagePullSecrets ?? [];
    // Those that are not there, or that the user must not read, say nothing about the others.
    const loaded = await Promise.allSettled(named.map((secret) => secretStore.load(secret)));
    const parsed = parseImageName(imageId);

    // The outcomes keep the order in which the image names its secrets, so with several fitting
    // logins the first named one is used.
    return loaded
      .flatMap((outcome) => (outcome.status === "fulfilled" ? outcome.value : []))
      .map((secret) => ({
        secretName: secret.getName(),
        encodedCredentials: secret.data?.[".dockerconfigjson"] ?? "",
      }))
      .find(({ encodedCredentials }) =>
        getKeys(encodedCredentials).some((key) => isKeyOfRegistry(key, parsed)),
      );
  }
}

/**
 * Gives "linux/arm64" for a node labelled with the os linux and the arch arm64.
 */
const getPlatform = ({ metadata: { labels } }: Node): string | undefined =>
  labels && `${labels["kubernetes.io/os"]}/${labels["kubernetes.io/arch"]}`;

/** What is surely about the same image goes first, then what is newer. */
const compareResults = (one: ScannedImage, other: ScannedImage): number =>
  Number(other.imageMatch === "digest") - Number(one.imageMatch === "digest") ||
  Date.parse(other.scanDate ?? "") - Date.parse(one.scanDate ?? "") ||
  0;

const getKeys = (encodedCredentials: string): readonly string[] => {
  try {
    // The keys of "auths" are the registries that the secret has logins for; a secret without that
    // field has none.
    return Object.keys(JSON.parse(base64.decode(encodedCredentials)).auths ?? {});
  } catch {
    // Data that cannot be read makes this secret fit no registry, and the search goes on with the
    // next.
    return [];
  }
};
