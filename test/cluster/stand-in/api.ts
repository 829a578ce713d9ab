/*
 * Answers the HTTP requests of a cluster for users who are known already. A path either names a
 * document, such as discovery or the version, or objects; in both cases the user's rights are
 * checked first. For objects, the path and method become a `Call`, which goes to a speciality if
 * one is registered and otherwise to `answerObjects`, which reads the store and writes through
 * `objects`. Failures are thrown as a `Refusal` from any depth and become responses in one place,
 * the returned function.
 */
import { createHash, randomUUID } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { buffer } from "node:stream/consumers";
import { parse } from "yaml";
import { writeList, writeObject } from "./answers.ts";
import { answer, type Call, type Specialities } from "./call.ts";
import { aggregatedDiscovery, answerDiscovery, answerOpenApi } from "./discovery.ts";
import type { Kinds } from "./kinds.ts";
import type { DeleteOptions, Objects, SentObject, WriteOptions } from "./objects.ts";
import { applyPatch } from "./patches.ts";
import { readProtobuf } from "./protobuf.ts";
import { getRecording } from "./recording.ts";
import { badRequest, conflict, invalid, Refusal, unknownResource } from "./refusal.ts";
import type { Action, Rights, User } from "./rights.ts";
import { parseFieldSelector, parseLabelSelector } from "./selectors.ts";
import type { Store, StoredObject } from "./store.ts";
import type { FieldValidation } from "./validation.ts";
import { answerWatch } from "./watch.ts";

type Target = Pick<Call, "resource" | "namespace" | "name" | "subresource">;

/**
 * Verbs that follow from the method alone. GET and DELETE also depend on whether the path has a
 * name.
 */
const verbs: Readonly<Record<string, string>> = {
  POST: "create",
  PUT: "update",
  PATCH: "patch",
};

const readBody = async (request: IncomingMessage): Promise<SentObject> => {
  const body = await buffer(request);
  const type = request.headers["content-type"] ?? "";

  if (type.includes("protobuf")) {
    const object = readProtobuf(body);

    if (!object) {
      throw new Refusal(415, "UnsupportedMediaType", "this cluster reads JSON and YAML only");
    }

    return object;
  }

  const content = body.toString();

  try {
    // Without a body this gives an empty object, so a DELETE that sends no options works.
    return type.includes("yaml") ? parse(content) : JSON.parse(content || "{}");
  } catch (error) {
    throw badRequest(`couldn't read the request's body: ${error}`);
  }
};

/**
 * Options may come in the query or in the body, and the body wins where both name one. Values from
 * the query stay strings.
 */
const readDeleteOptions = async ({ parameters, readBody }: Call): Promise<DeleteOptions> => ({
  ...Object.fromEntries(parameters),
  ...((await readBody()) as DeleteOptions),
});

type Options = {
  readonly kinds: Kinds;
  readonly store: Store;
  readonly objects: Objects;
  readonly rights: Rights;
  readonly specialities: Specialities;
};

/** Everything that a cluster answers to users who are known already. */
export const createApi = ({ kinds, store, objects, rights, specialities }: Options) => {
  // What is left of lists that were begun, by token. The items are those of the first request, so
  // later pages don't see changes made in between.
  const continuations = new Map<
    string,
    { readonly items: readonly StoredObject[]; readonly version: string }
  >();

  // Takes a path apart from left to right. `/apis/apps/v1/namespaces/dev/deployments/web/status`
  // gives the group `apps`, the version `v1`, the namespace `dev`, the plural `deployments`, the
  // name `web` and the subresource `status`. An unknown resource is refused, and so is a namespace
  // before a resource that has none.
  const findTarget = (path: string): Target => {
    const [root, ...segments] = path.split("/").filter(Boolean).map(decodeURIComponent);
    // The core group has no name in its paths: `/api/v1` is followed directly by the resource. The
    // two `shift` calls rely on running in order, group first.
    const [group = "", version = ""] =
      root === "api" ? ["", segments.shift()] : [segments.shift(), segments.shift()];
    // `/api/v1/namespaces/dev` and `/api/v1/namespaces/dev/status` are about the namespace itself,
    // while `/api/v1/namespaces/dev/pods` is about what it holds. Only in the last case are the
    // first two segments cut off.
    const isInNamespace =
      segments[0] === "namespaces" &&
      segments.length > 2 &&
      !["status", "finalize"].includes(segments[2] ?? "");
    const namespace = isInNamespace ? segments.splice(0, 2)[1] : undefined;
    const [plural = "", name, ...rest] = segments;
    const subresource = rest.join("/") || undefined;
    const resource = kinds.find(group, version, plural);

    if (!resource || (namespace !== undefined && !resource.isNamespaced)) {
      throw unknownResource();
    }

    // A subresource may have a path of its own behind it: `proxy/some/page` passes if the resource
    // lists `proxy`.
    if (
      subresource &&
      !resource.subresources.includes(subresource) &&
      !resource.subresources.includes(rest[0] ?? "")
    ) {
      throw unknownResource();
    }

    return { resource, namespace, name, subresource };
  };

  // The same verb serves the check of rights and the choice of the answer, so the two can't
  // disagree. With a name, a GET is a `get` even if the query asks for a watch. A method without a
  // verb is returned as it is.
  const getVerb = (method: string, name: string | undefined, parameters: URLSearchParams) => {
    if (method === "GET" || method === "HEAD") {
      return name ? "get" : isWatch(parameters) ? "watch" : "list";
    }

    return method === "DELETE" ? (name ? "delete" : "deletecollection") : (verbs[method] ?? method);
  };

  const isWatch = (parameters: URLSearchParams) =>
    ["1", "true"].includes(parameters.get("watch") ?? "");

  // Reads the selectors once and returns a check for single objects, which lists, watches and the
  // deletion of collections share. A missing namespace or name sets no limit.
  const getCondition = ({ resource, namespace, name, parameters }: Call) => {
    const matchesLabels = parseLabelSelector(parameters.get("labelSelector") ?? "");
    const matchesFields = parseFieldSelector(
      parameters.get("fieldSelector") ?? "",
      resource.collection,
    );

    return (object: StoredObject) =>
      (!namespace || object.metadata.namespace === namespace) &&
      (!name || object.metadata.name === name) &&
      matchesLabels(object.metadata.labels) &&
      matchesFields(object);
  };

  const list = (call: Call) => {
    const { resource, namespace, parameters, response } = call;
    const token = parameters.get("continue");
    // With a token the selectors of this request aren't applied, as the kept items were filtered
    // when the list began.
    const begun = token
      ? continuations.get(token)
      : {
          items: store.list(resource.collection, namespace).filter(getCondition(call)),
          version: String(store.getVersion()),
        };

    if (!begun) {
      throw new Refusal(
        410,
        "Expired",
        "The provided continue parameter is too old to display a consistent list result. You can start a new list without the continue parameter.",
      );
    }

    // A limit that is missing, zero or no number means everything. Five items with a limit of 2
    // give pages of 2, 2 and 1, and the last has no token.
    const limit = Number(parameters.get("limit")) || begun.items.length;
    const rest = begun.items.slice(limit);
    const next = rest.length > 0 ? randomUUID() : undefined;

    if (next) {
      // Each page gets a new token and keeps the version of the first. A used token isn't removed
      // at once, so the same page can be fetched again until its five minutes are over.
      continuations.set(next, { ...begun, items: rest });
      // `unref` keeps a waiting timer from holding the process open.
      setTimeout(() => continuations.delete(next), 300_000).unref();
    }

    answer(
      response,
      200,
      writeList(resource, begun.items.slice(0, limit), {
        resourceVersion: begun.version,
        ...(next && { continue: next, remainingItemCount: rest.length }),
      }),
    );
  };

  const patch = async (
    call: Call,
    current: StoredObject,
    options: WriteOptions,
  ): Promise<StoredObject> => {
    const { resource, request } = call;
    const { name, uid, resourceVersion } = current.metadata;
    // Drops parameters such as `; charset=utf-8`, so that the bare media type chooses the way of
    // patching.
    const type = (request.headers["content-type"] ?? "").split(";")[0] ?? "";
    const patched = applyPatch(current, await call.readBody(), type, resource);

    // A patch may neither change nor remove the uid.
    if (patched.metadata?.uid !== uid) {
      throw invalid(resource, name, [
        {
          reason: "FieldValueInvalid",
          field: "metadata.uid",
          message: `Invalid value: ${JSON.stringify(patched.metadata?.uid ?? "")}: field is immutable`,
        },
      ]);
    }

    // The object may have changed while the patch was on its way.
    const latest = objects.get(resource, current.metadata.namespace, name);

    // A patch that doesn't mention the version leaves that of `current` in place. A difference
    // thus means that the patch itself asks for another version, which is answered as a conflict.
    if (patched.metadata.resourceVersion !== resourceVersion) {
      throw conflict(
        resource,
        name,
        "the object has been modified; please apply your changes to the latest version and try again",
      );
    }

    return latest === current
      ? objects.update(resource, current, patched, options)
      : patch(call, latest, options);
  };

  const answerObjects = async (call: Call) => {
    const { method, resource, namespace, name, subresource, parameters, response } = call;
    const isDryRun = parameters.get("dryRun") === "All";
    const options: WriteOptions = {
      part: subresource,
      isDryRun,
      fieldValidation: (parameters.get("fieldValidation") as FieldValidation | null) ?? "Warn",
    };
    const verb = getVerb(method, name, parameters);

    // Of the subresources, only `status` is handled like an object, through `part`. Those with a
    // speciality don't arrive here.
    if (subresource && subresource !== "status") {
      throw new Refusal(
        501,
        "NotImplemented",
        `this cluster has no containers, and answers no "${resource.plural}/${subresource}"`,
      );
    }

    // Also catches methods that have no verb, as `getVerb` returns these unchanged.
    if (!resource.verbs.includes(verb)) {
      throw new Refusal(
        405,
        "MethodNotAllowed",
        "the server does not allow this method on the requested resource",
      );
    }

    if (verb === "watch") {
      const matches = getCondition(call);
      answerWatch(store, { resource, matches, parameters, response });
    } else if (verb === "list") {
      list(call);
    } else if (verb === "create") {
      // Without a namespace, a path such as `/api/v1/pods` can be listed but not created in.
      if (resource.isNamespaced && !namespace) {
        throw new Refusal(
          405,
          "MethodNotAllowed",
          "the server does not allow this method on the requested resource",
        );
      }

      const created = objects.create(resource, namespace, await call.readBody(), options);
      answer(response, 201, writeObject(resource, created));
    } else if (verb === "deletecollection") {
      const options = await readDeleteOptions(call);
      const matching = store.list(resource.collection, namespace).filter(getCondition(call));

      // A dry run still answers with what would be deleted. `matching` is an array of its own, so
      // removing objects doesn't disturb the loop.
      for (const object of isDryRun ? [] : matching) {
        objects.remove(resource, object, options);
      }

      answer(
        response,
        200,
        writeList(resource, matching, { resourceVersion: String(store.getVersion()) }),
      );
    } else {
      const current = objects.get(resource, namespace, name ?? "");

      if (verb === "get") {
        answer(response, 200, writeObject(resource, current));
      } else if (verb === "update") {
        const sent = await call.readBody();
        // Other requests may have changed the object while the body was arriving, so it is looked
        // up again. Nothing is awaited between this and the update.
        const latest = objects.get(resource, namespace, name ?? "");
        const updated = objects.update(resource, latest, sent, options);
        answer(response, 200, writeObject(resource, updated));
      } else if (verb === "patch") {
        answer(response, 200, writeObject(resource, await patch(call, current, options)));
      } else {
        const options = await readDeleteOptions(call);
        // If an object comes back, it is the answer. Otherwise a `Status` tells which object is
        // gone, by name and uid. A dry run shows the object as it is.
        const left = isDryRun ? current : objects.remove(resource, current, options);
        answer(
          response,
          200,
          left
            ? writeObject(resource, left)
            : {
                kind: "Status",
                apiVersion: "v1",
                metadata: {},
                status: "Success",
                details: {
                  name,
                  ...(resource.group && { group: resource.group }),
                  kind: resource.plural,
                  uid: current.metadata.uid,
                },
              },
        );
      }
    }
  };

  // Finds the document for a path outside of objects. `undefined` makes the caller answer 404.
  const answerDocument = (path: string, accept: string): object | undefined => {
    if (path === "/") {
      // The core group has an empty name. It is left out here, as the list below names its paths
      // itself.
      const groups = kinds.getGroups().filter(({ metadata }) => metadata.name);

      return {
        paths: [
          "/api",
          "/api/v1",
          "/apis",
          ...groups.flatMap(({ metadata, versions }) => [
            `/apis/${metadata.name}`,
            ...versions.map(({ version }) => `/apis/${metadata.name}/${version}`),
          ]),
          "/healthz",
          "/livez",
          "/openapi/v3",
          "/readyz",
          "/version",
        ],
      };
    }

    if (path === "/version") {
      return getRecording().version;
    }

    return path.startsWith("/openapi/v3")
      ? answerOpenApi(kinds, path)
      : /^\/apis?(\/|$)/.test(path)
        ? answerDiscovery(kinds, path, accept)
        : undefined;
  };

  const answerRequest = async (user: User, request: IncomingMessage, response: ServerResponse) => {
    // `request.url` is only a path, and `URL` needs a base to parse it. The host is never
    // contacted.
    const { pathname, searchParams: parameters } = new URL(request.url ?? "/", "http://cluster");
    const { method = "GET", headers } = request;
    // True for `/api/v1/pods` and `/apis/apps/v1/deployments`, which have something behind the
    // version. `/api/v1` and `/apis/apps/v1` are documents.
    const isForObjects = /^\/(?:api\/[^/]+|apis\/[^/]+\/[^/]+)\/./.test(pathname);

    if (!isForObjects) {
      // Comes before the path is looked at, so a user without the right is refused even where
      // nothing is served.
      rights.require(user, { verb: method.toLowerCase(), path: pathname });

      if (["/healthz", "/livez", "/readyz"].includes(pathname)) {
        response.writeHead(200, { "content-type": "text/plain" }).end("ok");

        return;
      }

      const document = answerDocument(pathname, headers.accept ?? "");

      if (document) {
        const isAggregated = "kind" in document && document.kind === "APIGroupDiscoveryList";
        // The tag depends on the content alone: it stays the same until the document changes, and
        // a client that sends it back gets a 304 without a body.
        const digest = createHash("sha256").update(JSON.stringify(document)).digest("hex");
        const etag = `"${digest.toUpperCase()}"`;

        if (isAggregated) {
          response.setHeader("etag", etag);
        }

        if (isAggregated && headers["if-none-match"] === etag) {
          response.writeHead(304).end();
        } else {
          answer(response, 200, document, isAggregated ? aggregatedDiscovery : undefined);
        }
      } else if (/^\/(?:api|apis\/[^/]+)\/[^/]+$/.test(pathname) && pathname !== "/api/v1") {
        const [, , group] = pathname.split("/");
        // A known group with an unknown version is refused as an unknown resource, with a
        // `Status`. An unknown group, or `/api/v2`, gets the plain text.
        const isGroup = kinds.getGroups().some(({ metadata }) => metadata.name === group);

        throw isGroup ? unknownResource() : new Refusal(404, "", "404 page not found");
      } else {
        throw new Refusal(404, "", "404 page not found");
      }

      return;
    }

    const target = findTarget(pathname);
    const { resource, namespace, name, subresource } = target;
    // A namespace counts as lying within itself, so a right within `dev` can also cover reading
    // the namespace `dev`. Subresources are separate resources here, such as `pods/eviction`.
    const action: Action = {
      verb: getVerb(method, name, parameters),
      group: resource.group,
      resource: subresource ? `${resource.plural}/${subresource}` : resource.plural,
      namespace: resource.collection === "/namespaces" ? name : namespace,
      name,
    };
    rights.require(user, action);

    const call: Call = {
      ...target,
      user,
      method,
      parameters,
      request,
      response,
      // Read only when a handler asks for it, which is after the rights were checked.
      readBody: () => readBody(request),
    };

    const special = subresource
      ? (specialities[`${resource.collection}/${subresource}`] ?? specialities[`*/${subresource}`])
      : specialities[resource.collection];

    await (special ?? answerObjects)(call);
  };

  return async (user: User, request: IncomingMessage, response: ServerResponse) => {
    try {
      await answerRequest(user, request, response);
    } catch (error) {
      // Whatever else was thrown is answered as a 500 with its text.
      const refusal =
        error instanceof Refusal ? error : new Refusal(500, "InternalError", String(error));

      // Once headers are sent, as in a running watch, no other code can follow. Breaking the
      // connection is the way left to tell the client.
      if (response.headersSent) {
        response.destroy();
      } else if (refusal.reason) {
        // A refusal with an empty reason skips this and is written as plain text, as for paths
        // that aren't served at all.
        answer(response, refusal.code, refusal.status);
      } else {
        response
          .writeHead(refusal.code, { "content-type": "text/plain; charset=utf-8" })
          .end(`${refusal.message}\n`);
      }
    }
  };
};
