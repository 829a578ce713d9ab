/*
 * Turns the scan results of images into one object for each critical vulnerability, so that a list
 * can show faults rather than images. The store walks the image store's items, groups their
 * critical records by vulnerability ID and builds an Overview from each group. The getters then
 * derive the title, namespaces and scan date from the records and images in the spec. The spec
 * holds the image objects themselves, so the getters read their present state.
 */
import { uniq } from "es-toolkit";
import { computed } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { getSyntheticPath, syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import type { NamespacedKubeObjectStoreDependencies } from "#kube/stores/namespaced-store.ts";
import { FollowingStore, type Sources } from "./fake-stores.ts";
import type { OciImage } from "./oci-image.ts";
import type { OciImageStore } from "./oci-image-store.ts";
import type { OperatorVulnerabilityStore } from "./report-stores.ts";
import type { ReportedVulnerability } from "./reports.ts";

type OverviewSpec = {
  /** One for each package that has the fault. */
  readonly vulnerabilities: readonly ReportedVulnerability[];
  readonly images: readonly OciImage[];
};

/** A critical fault, with all images that have it. No cluster knows this kind: we make its objects. */
export class Overview extends KubeObject<OverviewSpec> {
  static readonly kind = "Overview";
  static readonly kindTitle = "Vulnerability";
  static readonly namespaced = true;
  static readonly apiBase = `/apis/${syntheticApiVersion}/criticalvulnerabilitiesoverview`;

  getVulnerabilities(): readonly ReportedVulnerability[] {
    return this.spec.vulnerabilities ?? [];
  }

  getImages(): readonly OciImage[] {
    return this.spec.images ?? [];
  }

  getTitle(): string {
    // The first record that was added gives the title. Without records it is an empty text.
    return this.getVulnerabilities()[0]?.title ?? "";
  }

  getNamespaces(): readonly string[] {
    return uniq(this.getImages().flatMap((image) => image.getNamespaces()));
  }

  /** When the last of the images was scanned. */
  getScanDate(): string | undefined {
    // Sorted as text, which is time order only for dates written the ISO way. An unscanned image
    // counts as "" and sorts before any date, so the result is "" if none was scanned and
    // undefined without images.
    return this.getImages()
      .map((image) => image.vulnerabilities.get().scanDate ?? "")
      .toSorted()
      .at(-1);
  }

  override getSearchFields(): string[] {
    return [
      this.getName(),
      this.getTitle(),
      ...this.getVulnerabilities().map(({ resource }) => resource),
      ...this.getImages().map((image) => image.getName()),
    ];
  }
}

type Dependencies = NamespacedKubeObjectStoreDependencies & {
  readonly imageStore: OciImageStore;
  readonly trivyOperatorStore: OperatorVulnerabilityStore;
  readonly hasOperator: Reactive<boolean>;
  readonly subscribeStores: Sources["subscribeStores"];
};

/** The critical faults in a cluster's images. */
export class OverviewStore extends FollowingStore<Overview> {
  readonly #imageStore: OciImageStore;

  constructor(dependencies: Dependencies, api: KubeApi<Overview>) {
    const { imageStore, trivyOperatorStore, hasOperator, subscribeStores } = dependencies;

    super(dependencies, api, {
      // Without the reports, an empty list would say that all is well.
      needed: computed(() => [imageStore, ...(hasOperator.get() ? [trivyOperatorStore] : [])]),
      subscribeStores,
    });
    // A private field can be set only once super has returned, so makeItems must not run before
    // that.
    this.#imageStore = imageStore;
  }

  protected makeItems(): readonly Overview[] {
    const found = new Map<
      string,
      { vulnerabilities: Set<ReportedVulnerability>; images: Set<OciImage> }
    >();

    for (const image of this.#imageStore.items) {
      for (const vulnerability of image.vulnerabilities.get().records) {
        // The worst come first.
        if (vulnerability.severity !== "CRITICAL") {
          // Ends the loop over this image's records, not the one over images: of CRITICAL,
          // CRITICAL, HIGH, two are taken. In an unsorted list, critical records after the first
          // lesser one would be lost.
          break;
        }

        const { vulnerabilities, images } = getOrInsertWith(
          found,
          vulnerability.vulnerabilityID,
          () => ({
            vulnerabilities: new Set<ReportedVulnerability>(),
            images: new Set<OciImage>(),
          }),
        );
        // Sets compare objects by identity. An image with the fault in two packages adds two
        // records here, but itself only once below.
        vulnerabilities.add(vulnerability);
        images.add(image);
      }
    }

    // The vulnerability ID is the key of the map, so it is unique among these objects and can
    // serve as their uid.
    return Array.from(
      found,
      ([name, { vulnerabilities, images }]) =>
        new Overview({
          apiVersion: syntheticApiVersion,
          kind: Overview.kind,
          metadata: {
            name,
            uid: name,
            selfLink: getSyntheticPath(Overview, name),
          },
          spec: { vulnerabilities: [...vulnerabilities], images: [...images] },
        }),
    );
  }
}
