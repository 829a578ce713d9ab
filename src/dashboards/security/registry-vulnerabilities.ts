/*
 * Asks for the scan result of one image at a time and keeps it as a made-up Kubernetes object in a
 * store. load is asynchronous and fills the store, while getVulnerabilitiesByImage reads only what
 * is already there, so it finds nothing until a load for that image has finished. The id of the
 * image joins the two, as it is both uid and name of the stored object.
 */
import { runInAction } from "mobx";
import type {
  ImageScanResult,
  LocalRegistryService,
  PullCredentials,
} from "#dashboards/registries/contracts.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject, type KubeObjectMetadata } from "#kube/api/kube-object.ts";
import { getSyntheticPath, syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import type { KubeObjectStoreDependencies } from "#kube/stores/base-store.ts";
import { NonNamespacedFakeStore } from "./fake-stores.ts";
import type { OciImage } from "./oci-image.ts";
import type { ScannedImage } from "./report-stores.ts";
import { compareFindings, countSeverities } from "./severities.ts";

/** The findings of an image's own registry. */
export class RegistryVulnerability extends KubeObject {
  static readonly kind = "RegistryVulnerability";
  static readonly namespaced = false;
  static readonly apiVersion = syntheticApiVersion;
  static readonly apiBase = `/apis/${syntheticApiVersion}/registryvulnerabilities`;
  /**
   * `declare` narrows the type without creating a field, which could otherwise overwrite the
   * metadata that the base constructor has set.
   */
  declare readonly metadata: KubeObjectMetadata & { readonly imageScanResult: ImageScanResult };
}

/**
 * Both lookups are optional. Where one is not given, the request goes out with undefined in its
 * place.
 */
type ForImage = {
  readonly getImagePullCredentials?: (imageId: string) => Promise<PullCredentials | undefined>;
  readonly getLocalRegistryService?: (imageId: string) => Promise<LocalRegistryService | undefined>;
};

type Dependencies = KubeObjectStoreDependencies & {
  readonly getRegistryVulnerabilities: (
    imageId: string,
    clusterId: string,
    pullCredentials: PullCredentials | undefined,
    localRegistryService: LocalRegistryService | undefined,
  ) => Promise<ImageScanResult>;
};

export class RegistryVulnerabilityStore extends NonNamespacedFakeStore<RegistryVulnerability> {
  readonly #dependencies: Dependencies;

  constructor(dependencies: Dependencies, api: KubeApi<RegistryVulnerability>) {
    super(dependencies, api);
    this.#dependencies = dependencies;
  }

  override async load({
    name: imageId,
    getImagePullCredentials,
    getLocalRegistryService,
  }: { readonly name: string } & ForImage): Promise<RegistryVulnerability> {
    // A result that is held is returned without another request, so it stays as it is for as long
    // as the store keeps it.
    const held = this.getById(imageId);

    if (held) {
      return held;
    }

    const { clusterId, getRegistryVulnerabilities } = this.#dependencies;
    const { apiVersion, kind } = RegistryVulnerability;
    const selfLink = getSyntheticPath(RegistryVulnerability, imageId);
    // The credentials and then the local registry are looked up, one after the other, before the
    // scan is requested. If any of the three fails, load rejects and stores nothing, so a later
    // call tries again.
    const imageScanResult = await getRegistryVulnerabilities(
      imageId,
      clusterId,
      await getImagePullCredentials?.(imageId),
      await getLocalRegistryService?.(imageId),
    );
    const found = new RegistryVulnerability({
      apiVersion,
      kind,
      metadata: {
        uid: imageId,
        name: imageId,
        selfLink,
        resourceVersion: "fake1",
        imageScanResult,
      },
    });
    // The code after an `await` no longer runs in the caller's MobX action, so the change needs an
    // action of its own.
    runInAction(() => this.itemsState.set(selfLink, found));

    return found;
  }

  getVulnerabilitiesByImage(image: OciImage): ScannedImage | undefined {
    const { vulnerabilities, ...result } =
      this.getById(image.getId())?.metadata.imageScanResult ?? {};

    // An empty list is truthy, so an image that was scanned without findings gives a result with
    // an empty list, while an image that was not loaded gives undefined. toSorted makes a copy,
    // which leaves the stored list as it was.
    return (
      vulnerabilities && {
        ...(result as ImageScanResult),
        vulnerabilities: vulnerabilities.toSorted(compareFindings),
        counts: countSeverities(vulnerabilities),
      }
    );
  }
}
