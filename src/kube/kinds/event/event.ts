/*
 * Models cluster events and keeps them in a store made for large numbers. Recorders fill different
 * fields, so the getters fall back from one to the next. Listing a namespace takes two requests, a
 * limited general one and one for warnings only, whose results are merged without duplicates.
 */
import { uniqBy } from "es-toolkit";
import type { Event as Document } from "kubernetes-types/core/v1.d.ts";
import { formatDuration } from "#core/utilities/texts/durations.ts";
import { getDefaultSearchFields, KubeObject } from "#kube/api/kube-object.ts";
import type { LoadOptions } from "#kube/stores/base-store.ts";
import { NamespacedKubeObjectStore } from "#kube/stores/namespaced-store.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

/**
 * The fields are only declared, so they emit no code that would reset what the base constructor
 * has set.
 */
export class KubeEvent extends KubeObject {
  static readonly kind = "Event";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/events";
  declare readonly action?: Document["action"];
  declare readonly count?: Document["count"];
  declare readonly eventTime?: Document["eventTime"];
  declare readonly firstTimestamp?: string;
  declare readonly involvedObject: Document["involvedObject"];
  declare readonly lastTimestamp?: string;
  declare readonly message?: string;
  declare readonly reason?: string;
  declare readonly related?: Document["related"];
  declare readonly reportingComponent?: string;
  declare readonly reportingInstance?: string;
  declare readonly series?: Document["series"];
  declare readonly source?: Document["source"];
  declare readonly type?: "Normal" | "Warning";

  isWarning(): boolean {
    return this.type === "Warning";
  }

  getSource(): string {
    const { component, host = "" } = this.source ?? {};

    return component ? `${component} ${host}` : "<unknown>";
  }

  /** Who has recorded it, also where `getSource` does not know. */
  getRecorder(): string | undefined {
    return this.source?.component ? this.getSource() : this.reportingComponent;
  }

  /** When it was last seen. Newer recorders have it in other places than older ones. */
  getLastTimestamp(): string | undefined {
    return this.series?.lastObservedTime ?? this.lastTimestamp ?? this.eventTime;
  }

  /**
   * The object concerned is searchable as one text such as "Pod: web", in addition to the default
   * fields.
   */
  override getSearchFields(): string[] {
    const { kind = "", name = "" } = this.involvedObject ?? {};

    return [
      ...getDefaultSearchFields(this),
      this.message ?? "",
      this.reason ?? "",
      `${kind}: ${name}`,
    ];
  }

  getFirstSeenTime(): string {
    return toAge(this.firstTimestamp);
  }

  getLastSeenTime(): string {
    return toAge(this.lastTimestamp);
  }
}

/**
 * Without a time the duration is 0, which keeps `Date.parse` from yielding NaN.
 */
const toAge = (time: string | undefined) =>
  formatDuration(time ? Date.now() - Date.parse(time) : 0, true);

/** Of a hundred thousand events, the first thousand by name may hold no warning, and these matter most. */
class EventStore extends NamespacedKubeObjectStore<KubeEvent> {
  protected override async listNamespace(
    namespace: string,
    options: LoadOptions,
  ): Promise<readonly KubeEvent[] | undefined> {
    // Must come first: if it gives undefined, the warnings aren't requested at all, and the whole
    // listing is undefined.
    const first = await super.listNamespace(namespace, options);
    // The filter is applied by the API server, so warnings are found however far back they stand
    // by name.
    const query = { fieldSelector: "type=Warning", limit: mostWarnings };
    const { reqInit } = options;
    const warnings = first && (await this.api.chunkedList({ namespace, reqInit }, query));

    // A failed request for warnings discards the first result too, so callers never take a partial
    // listing for a full one.
    if (!warnings) {
      return undefined;
    }

    // The general listing may already hold some warnings, and `uniqBy` keeps the first of each id.
    // With 1,000 events and 300 warnings, 120 of them among those events, 1,180 remain and 180 are
    // counted as additional.
    const events = uniqBy([...first, ...warnings], (event) => event.getId());
    this.countListed(namespace, events.length - first.length);

    return events;
  }
}

/**
 * Read only when a namespace is listed, by which time the module has loaded, so it may stand below
 * the class.
 */
const mostWarnings = 5_000;

/**
 * `createStore` replaces the default that would read the `store` option, so limit and delay are
 * passed to the constructor here. The limit is what makes the separate request for warnings
 * necessary.
 */
export const eventKindBunch = declareNamespacedKind(KubeEvent, {
  // Clusters have many of them, which change all the time.
  createStore: (dependencies, api) =>
    new EventStore(dependencies, api, {
      limit: 1_000,
      watchEventsUpdaterDelay: 5_000,
    }),
});
export const eventApiInjectionToken = eventKindBunch.apiInjectionToken;
export const eventStoreInjectionToken = eventKindBunch.storeInjectionToken;
