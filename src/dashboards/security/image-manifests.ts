/*
 * Loads what registries tell about an image: the list of its manifests, and for each platform the
 * manifest with its build history. Loading a list stores it first and then starts one load per
 * digest in the manifest store, without waiting for them. Both stores make synthetic Kubernetes
 * objects and keep them in itemsState under a path derived from the reference. Logins come from
 * the image store, which must still hold the image by the time its list has arrived.
 */
import { runInAction } from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import type {
  HistoryEntry,
  ImageConfiguration,
  ImageManifest,
  LocalRegistryService,
  ManifestList,
  ManifestListEntry,
  Platform,
  PullCredentials,
} from "#dashboards/registries/contracts.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject, type KubeObjectMetadata } from "#kube/api/kube-object.ts";
import { getSyntheticPath, syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import type { KubeObjectStoreDependencies } from "#kube/stores/base-store.ts";
import { NonNamespacedFakeStore } from "./fake-stores.ts";
import type { OciImageStore } from "./oci-image-store.ts";

export type LayerHistoryEntry = HistoryEntry & {
  readonly digest?: string;
  readonly size?: number | undefined;
};

type OciImageManifestMetadata = KubeObjectMetadata & {
  readonly manifest: ImageManifest;
  readonly platform?: Platform;
  /**
   * Empty when the manifest has no layers or the configuration could not be had, since the steps
   * come from the configuration alone.
   */
  readonly manifestHistory: readonly LayerHistoryEntry[];
  /**
   * The part of the reference after the "@", or empty when the reference has none.
   */
  readonly digest: string;
  /** Those of the image that it belongs to. */
  readonly imageId?: string;
  readonly tag?: string;
};

/** An image for one platform. */
export class OciImageManifest extends KubeObject {
  static readonly kind = "OciImageManifest";
  static readonly namespaced = false;
  static readonly apiBase = `/apis/${syntheticApiVersion}/ociimagemanifests`;
  declare readonly metadata: OciImageManifestMetadata;
}

/** The platforms that an image is for. */
export class OciImageManifestList extends KubeObject {
  static readonly kind = "OciImageManifestList";
  static readonly namespaced = false;
  static readonly apiBase = `/apis/${syntheticApiVersion}/ociimagemanifestlists`;
  declare readonly metadata: KubeObjectMetadata & {
    readonly manifests: readonly ManifestListEntry[];
  };
}

/** The steps by which an image was built, each with the layer that it has made. */
export const getLayerHistory = (
  { layers = [] }: ImageManifest,
  { history = [] }: ImageConfiguration = {},
): readonly LayerHistoryEntry[] => {
  // One iterator serves all steps, so each step that made a layer takes the next one. With layers
  // L1 and L2 and the steps A, B (empty_layer) and C, A gets L1, B stays as it is and C gets L2.
  // Taking layers by the index of the step would give C nothing.
  const remaining = layers.values();

  return layers.length === 0
    ? []
    : history.map((entry) => {
        const layer = entry.empty_layer ? undefined : remaining.next().value;

        // When there are more steps than layers, the iterator has run out and the remaining steps
        // stay without digest and size.
        return layer ? { ...entry, digest: layer.digest, size: layer.size } : entry;
      });
};

/**
 * The shape that the requests to a registry share, so that one set of arguments can serve several
 * of them. Undefined stands for no answer.
 */
type AskRegistry<Answer> = (
  imageReference: string,
  clusterId: string,
  pullCredentials: PullCredentials | undefined,
  localRegistryService: LocalRegistryService | undefined,
) => Promise<Answer | undefined>;

type CommonDependencies = KubeObjectStoreDependencies & {
  readonly imageStore: OciImageStore;
  readonly getLocalRegistryService: (imageId: string) => Promise<LocalRegistryService | undefined>;
  readonly logError: Log;
};

type ManifestDependencies = CommonDependencies & {
  readonly getManifest: AskRegistry<ImageManifest>;
  readonly getImageHistoryData: AskRegistry<ImageConfiguration>;
};

type Named = { readonly name: string };

/** What is known of a manifest that the list of an image names. Pods have the login for it. */
type FoundInList = {
  readonly image: Pick<OciImageManifestMetadata, "imageId" | "tag">;
  readonly pullCredentials: PullCredentials | undefined;
};

export class OciImageManifestStore extends NonNamespacedFakeStore<OciImageManifest> {
  readonly #dependencies: ManifestDependencies;

  constructor(dependencies: ManifestDependencies, api: KubeApi<OciImageManifest>) {
    super(dependencies, api);
    this.#dependencies = dependencies;
  }

  /**
   * Finds just those manifests that were loaded by way of a list, because one loaded by its name
   * alone has no imageId.
   */
  getManifestsForImage(imageId: string): readonly OciImageManifest[] {
    return this.items.filter(({ metadata }) => metadata.imageId === imageId);
  }

  /**
   * Asks the registry on each call, even for a manifest that is held, and puts the new object in
   * place of the old one. The caller gets the same object that the store holds.
   */
  override async load({ name, ...found }: Named & Partial<FoundInList>): Promise<OciImageManifest> {
    const manifest = expectDefined(await this.#fetch(name, found), "Failed to load item from kube");
    // The code after an await is no longer part of any action that surrounds the call, so the
    // change needs one of its own.
    runInAction(() => this.itemsState.set(manifest.selfLink, manifest));

    return manifest;
  }

  async #fetch(
    reference: string,
    { image = {}, pullCredentials }: Partial<FoundInList>,
  ): Promise<OciImageManifest | undefined> {
    const { imageStore, clusterId, getManifest, getImageHistoryData, getLocalRegistryService } =
      this.#dependencies;
    // For "docker.io/library/nginx@sha256:ab" the name is "docker.io/library/nginx" and the digest
    // "sha256:ab". The name is needed again below, to ask for the configuration in the same
    // repository.
    const [name = "", digest = ""] = reference.split("@");

    try {
      // Worked out once for both requests. A login that the list has passed on is used as it is;
      // otherwise the image store is asked by this reference.
      const context = [
        clusterId,
        pullCredentials ?? (await imageStore.getImagePullCredentials(reference)),
        await getLocalRegistryService(reference),
      ] as const;
      const manifest = await getManifest(reference, ...context);

      if (!manifest) {
        return undefined;
      }

      // The configuration is a blob of its own, which the manifest names by digest. Without it the
      // object is still made, but has no platform, no creation time and no history.
      const configuration = manifest.config?.digest
        ? await getImageHistoryData(`${name}@${manifest.config.digest}`, ...context)
        : undefined;

      return new OciImageManifest({
        apiVersion: syntheticApiVersion,
        kind: OciImageManifest.kind,
        spec: { image: {} },
        metadata: {
          uid: reference,
          name,
          selfLink: getSyntheticPath(OciImageManifest, reference),
          resourceVersion: "fake1",
          manifest,
          ...(configuration && {
            platform: { os: configuration.os, architecture: configuration.architecture },
            creationTimestamp: configuration.created,
          }),
          manifestHistory: getLayerHistory(manifest, configuration),
          digest,
          ...image,
        },
      });
    } catch {
      // Errors of requests may hold what was sent.
      this.#dependencies.logError("[OSTREL-SECURITY] Could not load the manifest of an image", {
        reference,
      });

      return undefined;
    }
  }
}

type ListDependencies = CommonDependencies & {
  readonly getManifestList: AskRegistry<ManifestList>;
  readonly manifestStore: OciImageManifestStore;
};

export class OciImageManifestListStore extends NonNamespacedFakeStore<OciImageManifestList> {
  readonly #dependencies: ListDependencies;

  constructor(dependencies: ListDependencies, api: KubeApi<OciImageManifestList>) {
    super(dependencies, api);
    this.#dependencies = dependencies;
  }

  /**
   * The way back from the digest of one platform to the list that names it. An empty digest finds
   * nothing, and of several lists that name the digest the first is taken.
   */
  getManifestListByItemDigest(digest: string): OciImageManifestList | undefined {
    return digest
      ? this.items.find(({ metadata }) =>
          metadata.manifests.some((manifest) => manifest.digest === digest),
        )
      : undefined;
  }

  /**
   * A list that is held is returned at once, without asking the registry or loading its manifests
   * again. The name has to be the id of an image in the image store, as the full name and the tag
   * for the manifests come from there.
   */
  override async load({ name: imageId }: Named): Promise<OciImageManifestList> {
    const held = this.getById(imageId);

    if (held) {
      return held;
    }

    const { imageStore, clusterId, getManifestList, getLocalRegistryService, manifestStore } =
      this.#dependencies;
    const pullCredentials = await imageStore.getImagePullCredentials(imageId);
    const list = await getManifestList(
      imageId,
      clusterId,
      pullCredentials,
      await getLocalRegistryService(imageId),
    );
    // Looked up after the requests, as the pods may have changed meanwhile and the image may be
    // gone.
    const image = imageStore.getById(imageId);

    if (!list || !image) {
      throw new Error("Failed to load item from kube");
    }

    const selfLink = getSyntheticPath(OciImageManifestList, imageId);
    const made = new OciImageManifestList({
      apiVersion: syntheticApiVersion,
      kind: OciImageManifestList.kind,
      spec: { image: {} },
      metadata: {
        uid: imageId,
        name: imageId,
        selfLink,
        resourceVersion: "fake1",
        manifests: list.manifests,
      },
    });
    // The list is there before its manifests, so readers have to expect that getManifestsForImage
    // gives fewer entries than the list names, or none.
    runInAction(() => this.itemsState.set(selfLink, made));

    const { tag, fullName } = image.metadata;

    for (const { digest } of list.manifests) {
      // Each shows once it is there, and tells by itself when it fails.
      void manifestStore
        .load({
          name: `${fullName}@${digest}`,
          image: { imageId, ...(tag && { tag }) },
          pullCredentials,
        })
        .catch(() => {});
    }

    return made;
  }
}
