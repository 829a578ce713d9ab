import { pick, toMerged } from "es-toolkit";
import { action, computed, makeObservable, observable } from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { expectDefined, isDefined, isObject, noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { createReaderOfFirstItems, parseFirstItems, readContinue } from "./beginning-of-page.ts";
import {
  isJsonApiData,
  isJsonApiDataList,
  isPartialJsonApiData,
  type JsonApiDataList,
  type PartialJsonApiData,
  type PartialMetadata,
} from "./documents.ts";
import { findServedVersion, type ServedVersion } from "./find-served-version.ts";
import type { QueryPairs, QueryRecord } from "./json-api.ts";
import type { KubeJsonApi } from "./kube-json-api.ts";
import {
  type KubeObject,
  type KubeObjectConstructor,
  type ResourceDescriptor,
  readKubeObject,
} from "./kube-object.ts";
import { getErrorStatus, getTokenForRest, nameIsTaken } from "./kube-status.ts";
import {
  canNameObject,
  createKubeApiURL,
  type KubeApiParts,
  type PatchStrategy,
  parseKubeApi,
  toPatchHeader,
} from "./paths.ts";
import { getDeleteOptions, withPreconditions } from "./preconditions.ts";
import { checkLengthOfList, type OnPiece } from "./read-answer.ts";
import type {
  CreateRequest,
  DeleteRequest,
  KubeObjectList,
  ListAnswer,
  ListParameters,
  ListRequest,
  ObjectRequest,
  PatchBody,
  PatchRequest,
  Scale,
  SubResourcePatch,
  SubResourceRequest,
} from "./requests.ts";
import { type KubeWatchEvent, startWatch, type WatchOptions } from "./watch.ts";

/** In milliseconds. Who shows items that come sooner only holds up the rest of their page. */
const shortWait = 250;

export type KubeApiDependencies = {
  readonly logError: Log;
  readonly logInfo: Log;
  readonly logWarn: Log;
  /** What reaches the cluster. */
  readonly maybeKubeApi?: KubeJsonApi | undefined;
  readonly setControlledTimeout: SetTimer;
};

export type KubeApiOptions<SomeObject extends KubeObject = KubeObject> = {
  /** Its class, which also says what is not given here. */
  readonly objectConstructor: KubeObjectConstructor<SomeObject>;
  readonly request?: KubeJsonApi;
  readonly kind?: string;
  readonly isNamespaced?: boolean;
  readonly apiBase?: string;
  /** Finds out before the first request in which version the cluster serves the kind. */
  readonly checkPreferredVersion?: boolean;
  /** Where else the kind may be served. */
  readonly fallbackApiBases?: readonly string[];
  /** The only versions to be used, by group: `{ policy: ["v1", "v1beta1"] }` */
  readonly allowedUsableVersions?: Readonly<Record<string, readonly string[]>>;
  /** How many objects a request brings at most: few of those that are large. */
  readonly pageSize?: number;
};

/** `KubeApi` itself, or a class of a kind that adds verbs of its own. */
export type KubeApiClass<
  SomeObject extends KubeObject = KubeObject,
  Api extends KubeApi<SomeObject> = KubeApi<SomeObject>,
> = new (dependencies: KubeApiDependencies, options: KubeApiOptions<SomeObject>) => Api;

type Mutable<Type> = { -readonly [Key in keyof Type]: Type[Key] };

/**
 * The objects of one kind in one cluster. Verbs that end in V2, and those of sub-resources and texts, give
 * a Result. The others throw.
 */
export class KubeApi<SomeObject extends KubeObject = KubeObject> {
  readonly kind: string;
  readonly isNamespaced: boolean;
  readonly objectConstructor: KubeObjectConstructor<SomeObject>;
  readonly request: KubeJsonApi;
  readonly fullApiPathname: string;
  readonly apiVersion: string;
  readonly apiResource: string;
  readonly doCheckPreferredVersion: boolean;
  readonly fallbackApiBases: readonly string[];
  readonly allowedUsableVersions: KubeApiOptions["allowedUsableVersions"];
  readonly pageSize: number;
  /** By namespace, with that of all namespaces under the empty text. */
  readonly resourceVersions = new Map<string, string>();
  apiBase: string;
  apiPrefix: string;
  apiGroup: string;
  /** The version that the cluster serves, once that is known. */
  apiVersionPreferred: string | undefined = undefined;
  watchId = 1;
  protected readonly dependencies: KubeApiDependencies;

  constructor(dependencies: KubeApiDependencies, options: KubeApiOptions<SomeObject>) {
    const { objectConstructor } = options;

    const apiBase = expectDefined(
      options.apiBase ?? objectConstructor.apiBase,
      "apiBase MUST be provided either via KubeApiOptions.apiBase or KubeApiOptions.objectConstructor.apiBase",
    );

    this.request = expectDefined(
      options.request ?? dependencies.maybeKubeApi,
      "request MUST be provided if not in a cluster page frame context",
    );

    const parsed = expectDefined(
      parseKubeApi(apiBase),
      "apiBase MUST be a valid kube api pathname",
    );

    this.kind = expectDefined(
      options.kind ?? objectConstructor.kind,
      "kind MUST be provided either via KubeApiOptions.kind or KubeApiOptions.objectConstructor.kind",
    );

    this.dependencies = dependencies;
    this.objectConstructor = objectConstructor;
    this.isNamespaced = options.isNamespaced ?? objectConstructor.namespaced ?? false;
    this.fullApiPathname = apiBase;
    this.apiBase = parsed.apiBase;
    this.apiPrefix = parsed.apiPrefix;
    this.apiGroup = parsed.apiGroup;
    this.apiVersion = parsed.apiVersion;
    this.apiResource = parsed.resource;
    this.doCheckPreferredVersion = options.checkPreferredVersion ?? false;
    this.fallbackApiBases = options.fallbackApiBases ?? [];
    this.allowedUsableVersions = options.allowedUsableVersions;
    this.pageSize = options.pageSize ?? 500;

    makeObservable<this, "useServedVersion">(this, {
      apiBase: observable,
      apiPrefix: observable,
      apiGroup: observable,
      apiVersionPreferred: observable,
      apiVersionWithGroup: computed,
      useServedVersion: action,
    });
  }

  /** "apps/v1" */
  get apiVersionWithGroup(): string {
    return [this.apiGroup, this.apiVersionPreferred ?? this.apiVersion].filter(Boolean).join("/");
  }

  async checkPreferredVersion(init?: RequestInit): Promise<Result<undefined>> {
    if (!this.doCheckPreferredVersion) {
      return this.fallbackApiBases.length > 0 || this.allowedUsableVersions
        ? result.error(
            new Error(
              "checkPreferredVersion must be enabled if either fallbackApiBases or allowedUsableVersions are set in KubeApi",
            ),
          )
        : result.ok();
    }

    if (this.apiVersionPreferred) {
      return result.ok();
    }

    return result.map(await this.getLatestApiPrefixGroup(init), (served) =>
      this.useServedVersion(served),
    );
  }

  getLatestApiPrefixGroup(init?: RequestInit): Promise<Result<ServedVersion>> {
    return findServedVersion({
      request: this.request,
      resource: this.apiResource,
      apiBases: [this.fullApiPathname, this.objectConstructor.apiBase, ...this.fallbackApiBases],
      allowedUsableVersions: this.allowedUsableVersions,
      init,
    });
  }

  private useServedVersion({ apiPrefix, apiGroup, apiVersionPreferred }: ServedVersion): undefined {
    this.apiPrefix = apiPrefix;
    this.apiGroup = apiGroup;
    this.apiVersionPreferred = apiVersionPreferred;
    this.apiBase = this.getUrl();
  }

  private getUrl(names: Pick<KubeApiParts, "name" | "namespace"> = {}) {
    return createKubeApiURL({
      ...names,
      apiPrefix: this.apiPrefix,
      apiVersion: this.apiVersionWithGroup,
      resource: this.apiResource,
    });
  }

  formatUrlForListing(namespace = "", query?: QueryRecord): string {
    const path = this.getUrl({ namespace: this.isNamespaced ? namespace : "" });

    return query ? `${path}?${toQueryText(this.normalizeQuery(query))}` : path;
  }

  formatUrlForNotListing({ name, namespace }: ResourceDescriptor): string {
    return this.getUrl({ name, namespace: this.isNamespaced ? namespace : "" });
  }

  /** Selectors may be given as lists. */
  normalizeQuery(query: QueryRecord): QueryRecord {
    const selectors = ["labelSelector", "fieldSelector"].filter((name) =>
      Array.isArray(query[name]),
    );

    return {
      ...query,
      ...Object.fromEntries(selectors.map((name) => [name, (query[name] as string[]).join(",")])),
    };
  }

  /** The server no longer sends the path of an object, by which we know it. */
  ensureMetadataSelfLink(metadata: Mutable<PartialMetadata>): void {
    metadata.selfLink ||= this.getUrl({ name: metadata.name, namespace: metadata.namespace });
  }

  /** The objects of a list, the one object of another answer, or nothing. */
  parseResponse(data: unknown, namespace = ""): SomeObject | SomeObject[] | undefined {
    if (isJsonApiDataList(data, isPartialJsonApiData)) {
      const { items, metadata, apiVersion } = data;

      if (metadata.resourceVersion) {
        this.setResourceVersion(namespace, metadata.resourceVersion);
      }

      return items
        .filter((item) => item.metadata)
        .map((item) => this.#toObject({ ...item, kind: this.kind, apiVersion }));
    }

    if (isJsonApiData(data)) {
      return this.#toObject(data);
    }

    return Array.isArray(data)
      ? data.filter(isJsonApiData).map((item) => this.#toObject(item))
      : undefined;
  }

  #toObject(data: PartialJsonApiData): SomeObject {
    this.ensureMetadataSelfLink(data.metadata as Mutable<PartialMetadata>);

    return readKubeObject(this.objectConstructor, data, this.dependencies.logWarn);
  }

  setResourceVersion(namespace = "", version: string): void {
    this.resourceVersions.set(namespace, version);
  }

  /** That of all namespaces where there is none of the namespace. */
  getResourceVersion(namespace = ""): string | undefined {
    return this.resourceVersions.get(namespace) ?? this.resourceVersions.get("");
  }

  async listV2({ namespace = "", query, init }: ListRequest = {}): Promise<Result<SomeObject[]>> {
    const answer = await this.#getList({ namespace, query, init });

    return result.andThen(({ path, document }: ListAnswer) => {
      const objects = this.parseResponse(document, namespace);

      return Array.isArray(objects) ? result.ok(objects) : getNotAnArrayError(path, objects);
    })(answer);
  }

  async list({ namespace, reqInit }: ListParameters = {}, query?: QueryRecord) {
    return unwrapResult(
      await this.listV2({ namespace, query: query && toPairs(query), init: reqInit }),
    );
  }

  /** Learns from where on a watch can follow. */
  refreshResourceVersion(params?: ListParameters) {
    return this.list(params, { limit: 1 });
  }

  /** The version that the server has come to. Each kind may have a database of its own. */
  async fetchCurrentVersion(namespace?: string, signal?: AbortSignal): Promise<string | undefined> {
    const answer = await this.request.getV2({
      path: this.formatUrlForListing(namespace),
      query: [["limit", 1]],
      init: { signal: signal ?? null },
    });
    const { metadata } = unwrapResult(answer) as JsonApiDataList;

    return metadata.resourceVersion;
  }

  /** One page of a list. Where its token has expired, the page is as the server has it by now. */
  async listWithFullResponse(
    { namespace = "", reqInit }: ListParameters = {},
    query: QueryRecord = {},
    onPiece?: OnPiece,
  ): Promise<KubeObjectList<SomeObject>> {
    const ask = (each: QueryRecord) =>
      this.#getList({ namespace, query: toPairs(each), init: reqInit, onPiece });

    const first = await ask(query);
    const rest = first.isOk ? undefined : getTokenForRest(first.error);
    const answer = rest ? await ask({ ...query, continue: rest }) : first;

    if (!answer.isOk) {
      throw new Error("Failed to list", { cause: answer.error });
    }

    const { path, document } = answer.value;
    const items = this.parseResponse(document, namespace);

    if (!Array.isArray(items)) {
      throw getNotAnArrayError(path, items).error;
    }

    const { metadata, apiVersion, kind } = document as JsonApiDataList;

    return { items, metadata, apiVersion, kind };
  }

  /**
   * A list that is read page by page, each of which is also told by itself, with how many items come behind it,
   * as far as the server says so. Nothing when it was aborted. A limit ends it with the page that reaches it.
   * The next page is asked for while one is on its way. Since users wait for the first, a quarter of that has the line for
   * itself, and is told as soon as it is there, unless the rest comes soon.
   */
  async chunkedList(
    parameters: ListParameters = {},
    { limit, ...query }: QueryRecord = {},
    onPage: (items: readonly SomeObject[], remaining: number) => void = noop,
  ): Promise<SomeObject[] | undefined> {
    const gathered: SomeObject[] = [];
    const wanted = limit === undefined ? Number.POSITIVE_INFINITY : Number(limit);

    /** Users would lose what they see of the list when the line breaks once. */
    const onceMore =
      <Answer>(request: () => Promise<Answer>) =>
      (error: unknown) => {
        if (getErrorStatus(error) !== undefined || parameters.reqInit?.signal?.aborted) {
          throw error;
        }

        return request();
      };

    const ask = (token?: string): AskedPage<SomeObject> => {
      const { promise: nextToken, resolve: tellToken } = Promise.withResolvers<
        string | undefined
      >();

      const asked = Date.now();

      const readFirstItems = (text: string) => {
        tellToken(readContinue(text));
        const list = Date.now() - asked > shortWait ? parseFirstItems(text) : undefined;

        if (list) {
          const items = this.parseResponse(list, parameters.namespace) as SomeObject[];
          const { continue: next, remainingItemCount = 0 } = list.metadata;
          onPage(items, next ? this.pageSize - items.length + remainingItemCount : 0);
        }
      };

      const list = () =>
        this.listWithFullResponse(
          parameters,
          { ...query, limit: this.pageSize, ...(token && { continue: token }) },
          token
            ? (piece) => tellToken(readContinue(piece))
            : createReaderOfFirstItems(this.pageSize / 4, readFirstItems),
        );

      // A token leads to what the server had at the first page.
      const page = token ? list().catch(onceMore(list)) : list();
      // Who waits for an earlier page hears of a failure later.
      page.then(() => tellToken(undefined), noop);

      return { nextToken, page };
    };

    const readOn = async ({
      nextToken,
      page,
    }: AskedPage<SomeObject>): Promise<SomeObject[] | undefined> => {
      const mayGoOn = gathered.length + this.pageSize < wanted;
      const next = nextToken.then((token) => (token && mayGoOn ? ask(token) : undefined));
      const { items = [], metadata } = await page;

      gathered.push(...items);
      checkLengthOfList(gathered.length);

      if (parameters.reqInit?.signal?.aborted) {
        return undefined;
      }

      onPage(items, metadata?.remainingItemCount ?? 0);

      if (!metadata?.continue || gathered.length >= wanted) {
        return gathered;
      }

      return readOn((await next) ?? ask(metadata.continue));
    };

    const start = () => readOn(ask());

    return start().catch((error: unknown) => {
      if (gathered.length > 0) {
        throw error;
      }

      return onceMore(start)(error);
    });
  }

  async getV2({ desc, query, init }: ObjectRequest): Promise<Result<SomeObject | undefined>> {
    const answer = await this.#withPathOf(desc, async (path) =>
      this.#toSingleObject(
        await this.request.getV2({ path, query, init }),
        `GET single request to ${path} returned an array`,
      ),
    );
    const isAnother =
      answer.isOk && desc.uid && answer.value && answer.value.metadata.uid !== desc.uid;

    return isAnother ? result.error(new Error(nameIsTaken)) : answer;
  }

  async get(desc: ResourceDescriptor, query: QueryRecord = {}): Promise<SomeObject | undefined> {
    return unwrapResult(await this.getV2({ desc, query: toPairs(query) }));
  }

  /** What is below an object: `getSubResource({ desc, subResource: "/status" })` */
  getSubResource({ desc, subResource, query, init }: SubResourceRequest) {
    return this.#withPathOf(desc, (path) =>
      this.request.getV2({ path: `${path}${subResource}`, query, init }),
    );
  }

  /** What is below an object, as a text: `getText({ desc, pathSuffix: "/log" })` */
  getText({ desc, pathSuffix, query, init }: ObjectRequest & { readonly pathSuffix: string }) {
    return this.#withPathOf(desc, (path) =>
      this.request.fetchText({ path: `${path}${pathSuffix}`, query, init }),
    );
  }

  async createV2({ desc, data, init }: CreateRequest): Promise<Result<SomeObject | undefined>> {
    const checked = await this.checkPreferredVersion();

    if (!checked.isOk) {
      return checked;
    }

    const { name, namespace } = desc;
    const path = this.formatUrlForListing(namespace);

    const document = toMerged(data ?? {}, {
      kind: this.kind,
      apiVersion: this.apiVersionWithGroup,
      metadata: { name, namespace },
    });

    return this.#toSingleObject(
      await this.request.postV2({ path, data: document, init }),
      `POST request to ${path} returned an array`,
    );
  }

  async create(desc: Partial<ResourceDescriptor>, data?: object, init?: RequestInit) {
    return unwrapResult(await this.createV2({ desc, data, init }));
  }

  /** Puts another object in the place of the one that is there. */
  async update(desc: ResourceDescriptor, data: object): Promise<SomeObject | undefined> {
    const metadata = pick(desc, ["name", "namespace", "uid"]);

    return unwrapResult(
      await this.#withPathOf(desc, async (path) =>
        this.#toSingleObject(
          await this.request.putV2({
            path,
            data: toMerged(data, { metadata }),
          }),
          `PUT request to ${path} returned an array`,
        ),
      ),
    );
  }

  async patchV2({ desc, data, strategy = "strategic", query, init }: PatchRequest) {
    return this.#withPathOf(desc, async (path) =>
      this.#toSingleObject(
        await this.request.patchV2({
          path,
          data: withPreconditions(strategy, data, pick(desc, ["uid"])),
          query,
          init: withPatchType(strategy, init),
        }),
        `PATCH request to ${path} returned`,
      ),
    );
  }

  async patch(desc: ResourceDescriptor, data: PatchBody, strategy?: PatchStrategy) {
    return unwrapResult(await this.patchV2({ desc, data, strategy }));
  }

  patchSubResource({
    desc,
    subResource,
    data,
    strategy = "strategic",
    query,
    init,
  }: SubResourcePatch) {
    return this.#withPathOf(desc, (path) =>
      this.request.patchV2({
        path: `${path}${subResource}`,
        data: withPreconditions(strategy, data, pick(desc, ["uid"])),
        query,
        init: withPatchType(strategy, init),
      }),
    );
  }

  async getResourceScale(desc: ResourceDescriptor): Promise<Scale> {
    return unwrapResult(await this.getSubResource({ desc, subResource: "/scale" })) as Scale;
  }

  async scaleResource(desc: ResourceDescriptor, data: Scale): Promise<Scale> {
    return unwrapResult(
      await this.patchSubResource({ desc, subResource: "/scale", data, strategy: "merge" }),
    ) as Scale;
  }

  /** Dependents go in the background unless another policy is given. */
  async delete({ propagationPolicy = "Background", ...desc }: DeleteRequest): Promise<unknown> {
    return unwrapResult(
      await this.#withPathOf(desc, (path) =>
        this.request.delV2(
          desc.uid === undefined
            ? { path, query: [["propagationPolicy", propagationPolicy]] }
            : { path, data: getDeleteOptions(desc.uid, propagationPolicy) },
        ),
      ),
    );
  }

  getWatchUrl(namespace = "", query: QueryRecord = {}): string {
    return this.formatUrlForListing(namespace, {
      watch: 1,
      allowWatchBookmarks: 1,
      resourceVersion: this.getResourceVersion(namespace) ?? "",
      ...query,
    });
  }

  /** Takes in what an event tells, and completes the event. */
  modifyWatchEvent({ type, object }: KubeWatchEvent): void {
    if (type === "ERROR" || type === "BOOKMARK") {
      return;
    }

    this.ensureMetadataSelfLink(object.metadata);

    this.setResourceVersion(
      object.metadata.namespace,
      expectDefined(
        object.metadata.resourceVersion,
        "watch events failed to return resourceVersion from kube api",
      ),
    );
  }

  /** Tells of every change from the version of the last list on. Gives the function that stops it. */
  watch(options: WatchOptions = {}): Disposer {
    const { watchId = `${this.kind.toLowerCase()}-${this.watchId++}` } = options;

    return startWatch(this, this.dependencies, { ...options, watchId });
  }

  async #getList(request: ListRequest): Promise<Result<ListAnswer>> {
    const answer = await this.#tryToGetList(request);

    if (answer.isOk || getErrorStatus(answer.error) !== 404 || !this.apiVersionPreferred) {
      return answer;
    }

    // Add-ons are upgraded while we run, and then serve their kinds in other versions.
    const served = await this.getLatestApiPrefixGroup(request.init);

    if (!served.isOk || served.value.apiVersionPreferred === this.apiVersionPreferred) {
      return answer;
    }

    this.useServedVersion(served.value);

    return this.#tryToGetList(request);
  }

  async #tryToGetList({ namespace, ...request }: ListRequest): Promise<Result<ListAnswer>> {
    const checked = await this.checkPreferredVersion();

    if (!checked.isOk) {
      return checked;
    }

    const path = this.formatUrlForListing(namespace);
    const answer = await this.request.getV2({ path, ...request });

    return result.map(answer, (document) => ({ path, document: withItems(document) }));
  }

  /** Calls with the path of an object. Without a name that would be the path of all objects. */
  async #withPathOf<Value>(
    desc: ResourceDescriptor,
    request: (path: string) => Promise<Result<Value>>,
  ): Promise<Result<Value>> {
    if (!canNameObject(desc)) {
      const name = [desc.namespace, desc.name].filter(isDefined).join("/");

      return result.error(new Error(`"${name}" can't be the name of a ${this.kind}`));
    }

    const checked = await this.checkPreferredVersion();

    return checked.isOk ? request(this.formatUrlForNotListing(desc)) : checked;
  }

  #toSingleObject(answer: Result<unknown>, complaint: string): Result<SomeObject | undefined> {
    return result.andThen((document: unknown) => {
      const parsed = this.parseResponse(document);

      return Array.isArray(parsed)
        ? result.error(new Error(`${complaint}: ${JSON.stringify(parsed)}`))
        : result.ok(parsed);
    })(answer);
  }
}

type AskedPage<SomeObject> = {
  readonly nextToken: Promise<string | undefined>;
  readonly page: Promise<KubeObjectList<SomeObject>>;
};

const getNotAnArrayError = (path: string, parsed: unknown) =>
  result.error(
    new Error(`GET multiple request to ${path} returned not an array: ${JSON.stringify(parsed)}`),
  );

const withPatchType = (strategy: PatchStrategy, init: RequestInit = {}) => {
  const headers = new Headers(init.headers);
  headers.set("content-type", toPatchHeader(strategy));

  return { ...init, headers };
};

const toPairs = (query: QueryRecord): QueryPairs =>
  Object.entries(query).map(([name, value]) => [
    name,
    Array.isArray(value) ? value.join(",") : value,
  ]);

const toQueryText = (query: QueryRecord) =>
  new URLSearchParams(
    Object.entries(query).flatMap(([name, value]) =>
      (Array.isArray(value) ? value : [value]).map((each) => [
        name,
        ["string", "number", "boolean"].includes(typeof each) ? String(each) : "",
      ]),
    ),
  ).toString();

/** Of metadata alone, the server writes an empty list as null. */
const withItems = (document: unknown) =>
  isObject(document) && "items" in document && document.items === null
    ? { ...document, items: [] }
    : document;
