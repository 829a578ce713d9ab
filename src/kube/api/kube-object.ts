import dayjs from "dayjs";
import relativeTime from "dayjs/plugin/relativeTime.js";
import { formatDuration } from "#core/utilities/texts/durations.ts";
import {
  isJsonApiData,
  isJsonApiDataList,
  isKubeJsonApiListMetadata,
  isKubeJsonApiMetadata,
  isPartialJsonApiData,
  isPartialJsonApiMetadata,
  isPlainRecord,
} from "./documents.ts";

dayjs.extend(relativeTime);

export type Labels = Readonly<Record<string, string>>;

export type OwnerReference = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly name: string;
  readonly uid: string;
  readonly controller?: boolean;
  readonly blockOwnerDeletion?: boolean;
};

export type KubeObjectMetadata = {
  readonly name: string;
  readonly namespace?: string;
  readonly uid: string;
  /** The object's path at the API server. */
  readonly selfLink: string;
  readonly resourceVersion?: string;
  readonly generation?: number;
  readonly creationTimestamp?: string;
  readonly deletionTimestamp?: string;
  /** How long before the deletion timestamp the object was deleted. */
  readonly deletionGracePeriodSeconds?: number;
  readonly labels?: Labels;
  readonly annotations?: Labels;
  readonly finalizers?: readonly string[];
  readonly ownerReferences?: readonly OwnerReference[];
  readonly generateName?: string;
  readonly managedFields?: readonly unknown[];
};

/** Names one object of a kind. Objects of the cluster itself have no namespace. */
export type ResourceDescriptor = {
  readonly name: string;
  readonly namespace?: string | undefined;
  /** Where it is given, another object that has got the name is neither read nor changed. */
  readonly uid?: string | undefined;
};

/** `pods.find(matchesDescriptor({ name: "web", namespace: "shop" }))`. Without a namespace, any will do. */
export const matchesDescriptor =
  ({ name, namespace }: ResourceDescriptor) =>
  ({ metadata }: { readonly metadata: ResourceDescriptor }): boolean =>
    metadata.name === name && (namespace === undefined || metadata.namespace === namespace);

export type AnyRecord = Readonly<Record<string, unknown>>;

/**
 * An object of a kind from what a cluster sent. Of one whose class can't read what strangers have written into it, only
 * the name and the like are known: it must not cost all others of its list.
 */
export const readKubeObject = <SomeObject extends KubeObject>(
  KindClass: KubeObjectConstructor<SomeObject>,
  document: unknown,
  logWarning: (message: string, ...data: readonly unknown[]) => void,
): SomeObject => {
  try {
    return new KindClass(document);
  } catch (error) {
    const { apiVersion, kind, metadata } = document as KubeObject;
    logWarning(`An object of the kind ${kind} can't be read: ${metadata?.selfLink}`, error);

    return new KindClass({ apiVersion, kind, metadata });
  }
};

/** `{ app: "web" }` is `["app=web"]`. */
export const stringifyLabels = (labels: Labels = {}): string[] =>
  Object.entries(labels).map(([name, value]) => `${name}=${value}`);

/** Who has set which field makes up most of an object, and nobody reads more of it than when that was. */
const readTimesOfChanges = (managedFields: unknown) =>
  Array.isArray(managedFields) ? managedFields.map((entry) => ({ time: entry?.time })) : [];

/**
 * An object of a cluster, with what the server sent. Each kind has a class of its own:
 *
 *     export class LimitRange extends KubeObject<LimitRangeSpec> {
 *       static readonly kind = "LimitRange";
 *       static readonly namespaced = true;
 *       static readonly apiBase = "/api/v1/limitranges";
 *     }
 */
export class KubeObject<Spec extends object = AnyRecord, Status extends object = AnyRecord> {
  declare readonly apiVersion: string;
  declare readonly kind: string;
  declare readonly metadata: KubeObjectMetadata;
  // Old servers, and whoever writes the objects of custom resources, leave out what should be there.
  declare readonly spec: Partial<Spec>;
  declare readonly status?: Partial<Status>;

  constructor(document: unknown) {
    const { metadata, spec, status, ...others } = isPlainRecord(document) ? document : {};

    const own = this as Record<string, unknown>;
    const { name, uid, selfLink, managedFields, ...rest } = isPlainRecord(metadata) ? metadata : {};

    own.metadata = {
      name: name || "",
      uid: uid || "",
      selfLink: selfLink || "",
      ...rest,
      // Of secrets, users see when they were changed.
      ...(others.kind === "Secret" && { managedFields: readTimesOfChanges(managedFields) }),
    };
    own.spec = spec ?? {};

    if (isPlainRecord(status)) {
      own.status = status;
    }

    for (const field in others) {
      // A field never takes the place of a method.
      if (!(field in own)) {
        own[field] = others[field];
      }
    }
  }

  get selfLink(): string {
    return this.metadata.selfLink;
  }

  getId(): string {
    return this.metadata.uid || this.metadata.selfLink;
  }

  getResourceVersion(): string {
    return this.metadata.resourceVersion ?? "";
  }

  getName(): string {
    return this.metadata.name;
  }

  getNs(): string | undefined {
    return this.metadata.namespace;
  }

  /** "default/web", or the name alone. */
  getScopedName(): string {
    return [this.getNs(), this.getName()].filter(Boolean).join("/");
  }

  /** In milliseconds since the epoch. */
  getCreationTimestamp(): number {
    const { creationTimestamp } = this.metadata;

    return creationTimestamp ? Date.parse(creationTimestamp) : Date.now();
  }

  getTimeDiffFromNow(): number {
    return this.metadata.creationTimestamp ? Date.now() - this.getCreationTimestamp() : 0;
  }

  getAge(humanize = true, compact = true, fromNow = false): string | number {
    if (fromNow) {
      return dayjs(this.getCreationTimestamp()).fromNow();
    }

    const age = this.getTimeDiffFromNow();

    return humanize ? formatDuration(age, compact) : age;
  }

  /** When somebody deleted it, as an ISO text. It goes once its finalizers are gone. */
  getDeletionStart(): string | undefined {
    const { deletionTimestamp, deletionGracePeriodSeconds = 0 } = this.metadata;

    return (
      deletionTimestamp &&
      new Date(Date.parse(deletionTimestamp) - deletionGracePeriodSeconds * 1_000).toISOString()
    );
  }

  getFinalizers(): readonly string[] {
    return this.metadata.finalizers ?? [];
  }

  getLabels(): string[] {
    return stringifyLabels(this.metadata.labels);
  }

  getAnnotations(): string[] {
    return stringifyLabels(this.metadata.annotations);
  }

  getOwnerRefs(): (OwnerReference & { readonly namespace: string | undefined })[] {
    const namespace = this.getNs();

    return (this.metadata.ownerReferences ?? []).map((owner) => ({ ...owner, namespace }));
  }

  getSearchFields(): string[] {
    return getDefaultSearchFields(this);
  }

  // What follows is for extensions of older versions alone.

  static readonly isJsonApiData = isJsonApiData;
  static readonly isJsonApiDataList = isJsonApiDataList;
  static readonly isKubeJsonApiListMetadata = isKubeJsonApiListMetadata;
  static readonly isKubeJsonApiMetadata = isKubeJsonApiMetadata;
  static readonly isPartialJsonApiData = isPartialJsonApiData;
  static readonly isPartialJsonApiMetadata = isPartialJsonApiMetadata;
  static readonly stringifyLabels = stringifyLabels;

  static create(document: unknown): KubeObject {
    return new KubeObject(document);
  }

  /** Whether Kubernetes itself has not made it, as it does "system:node". */
  static isNonSystem(object: { readonly metadata: { readonly name?: string } }): boolean {
    return !object.metadata.name?.startsWith("system:");
  }

  async patch(..._args: readonly unknown[]): Promise<never> {
    throw new Error(
      "KubeObject.patch() has been deprecated since v5.3.0, please switch to using KubeApi.patch()",
    );
  }

  async update(..._args: readonly unknown[]): Promise<never> {
    throw new Error(
      "KubeObject.update() has been deprecated since v5.3.0, please switch to using KubeApi.patch()",
    );
  }

  async delete(..._args: readonly unknown[]): Promise<never> {
    throw new Error(
      "KubeObject.delete() has been deprecated since v5.3.0, please switch to using KubeApi.delete()",
    );
  }
}

/** The class of a kind. */
export type KubeObjectConstructor<SomeObject extends KubeObject = KubeObject> = {
  new (document: unknown): SomeObject;
  readonly kind?: string;
  /** What users call the kind, where that is another name. */
  readonly kindTitle?: string;
  readonly namespaced?: boolean;
  /** The path of the kind's collection: "/apis/apps/v1/deployments". */
  readonly apiBase?: string;
};

export const getName = (object: { readonly metadata: { readonly name: string } }): string =>
  object.metadata.name;

/** The texts that the search of a list looks at. */
export const getDefaultSearchFields = (object: KubeObject): string[] => [
  object.getName(),
  object.getNs() ?? "",
  ...object.getLabels(),
];

/** "batch" of "batch/v1", and nothing of "v1" */
const getGroup = (apiVersion: unknown) => String(apiVersion).split("/").at(-2);

/**
 * `isOfKind(object, [{ apiVersion: "batch/v1", kind: "Job" }])`. Which version of a kind is served depends on the
 * cluster, so any will do.
 */
export const isOfKind = (
  object: unknown,
  kinds: readonly { readonly apiVersion: string; readonly kind: string }[],
): boolean =>
  isPlainRecord(object) &&
  kinds.some(
    ({ apiVersion, kind }) =>
      object.kind === kind && getGroup(object.apiVersion) === getGroup(apiVersion),
  );
