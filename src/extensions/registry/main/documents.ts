/*
 * Fetches package documents and archives from the registry and reduces them to what the
 * application needs. Both ways in go through getKnownPackageInjectable, which keeps the documents
 * it has read and has the registry confirm them by their etag. An archive is found by way of its
 * package's document, which gives its address and its integrity. Bodies pass through limitBytes,
 * so an oversized answer ends with an error while it is still being read.
 */
import { buffer } from "node:stream/consumers";
import { LRUCache } from "lru-cache";
import { make, provide } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { toFilledText } from "#core/utilities/values/filled-text.ts";
import {
  fetchRegistryDocumentInjectable,
  isPackageName,
  type RegistryDocument,
  toPerson,
  toRepositoryAddress,
} from "../contracts.ts";
import { requestFromRegistryInjectable } from "./client.ts";
import { fetchArchiveInjectionToken, toNodeStream } from "./contracts.ts";

/**
 * What the cache holds for a name. The addresses lie beside the document, not in it, so whoever
 * gets the document doesn't get them.
 */
type Known = {
  readonly etag: string | null;
  readonly document: RegistryDocument;
  /** Where the archive of each version lies. */
  readonly archives: ReadonlyMap<string, string>;
};

/**
 * Keeps just the entries that are strings. `Object` turns null and undefined into an empty object,
 * so a missing field needs no check by the caller.
 */
const getTexts = (value: unknown): Readonly<Record<string, string>> | undefined => {
  const texts = Object.entries(Object(value)).filter(
    (entry): entry is [string, string] => typeof entry[1] === "string",
  );

  // `{ a: "1", b: 2 }` gives `{ a: "1" }`, and `{ b: 2 }` gives undefined instead of an empty
  // record.
  return texts.length > 0 ? Object.fromEntries(texts) : undefined;
};

/** Old versions have but a SHA-1, in hexadecimal. */
const getIntegrity = (dist: Readonly<Record<string, unknown>>) =>
  toFilledText(dist.integrity) ??
  (toFilledText(dist.shasum) &&
    `sha1-${Buffer.from(String(dist.shasum), "hex").toString("base64")}`);

/**
 * Reads the answer field by field, as nothing vouches for its shape. A version without an archive
 * address gets an empty one, which fetchArchiveInjectable treats as missing.
 */
const readDocument = (name: string, answer: unknown, etag: string | null): Known => {
  const { versions = {}, time, "dist-tags": tags, ...further } = Object(answer);
  // What is no object goes first, since taking `dist` out of null further down would throw.
  const entries = Object.entries<Record<string, unknown>>(versions).filter(([, entry]) =>
    isObject(entry),
  );
  const published = getTexts(time) ?? {};
  const latest = toFilledText(Object(tags).latest);
  // The fields of the latest version win over those of the package, which fill the gaps. Without a
  // latest version the lookup finds nothing and the package's own fields remain.
  const { author, repository, license } = { ...further, ...Object(versions[latest ?? ""]) };
  const { name: authorName, email } = toPerson(author);

  return {
    etag,
    archives: new Map(
      entries.map(([version, { dist }]) => [version, toFilledText(Object(dist).tarball) ?? ""]),
    ),
    document: {
      name,
      latest,
      author: authorName,
      authorEmail: email,
      repositoryUrl: toRepositoryAddress(repository),
      license: toFilledText(license),
      versions: Object.fromEntries(
        entries.map(([version, entry]) => [
          version,
          {
            version,
            integrity: getIntegrity(Object(entry.dist)),
            deprecated: toFilledText(entry.deprecated),
            dependencies: getTexts(entry.dependencies),
            peerDependencies: getTexts(entry.peerDependencies),
            publishedAt: published[version],
          },
        ]),
      ),
    },
  };
};

/** Ends with an error once there is more. */
async function* limitBytes(body: NodeJS.ReadableStream | null, limit: number) {
  let count = 0;

  // No body counts as an empty one. An error of the source reaches this loop because toNodeStream
  // destroys its stream with it.
  for await (const piece of body ? toNodeStream(body) : []) {
    count += piece.length;

    // Checked before the piece is passed on. With a limit of 10, pieces of 6 and 4 bytes pass, and
    // one more byte makes 11 and throws.
    if (count > limit) {
      throw new Error(`It has more than ${limit} bytes.`);
    }

    yield piece;
  }
}

/** In bytes. What is kept of all documents was no longer than this either. */
const largestDocument = 50_000_000;

/** The registry's document of a package. It is asked each time, and answers at length only if there is news. */
export const getKnownPackageInjectable = make("get-known-package", (di) => {
  const request = di.inject(requestFromRegistryInjectable);
  // Once the sizes add up to more than this, the documents that were used longest ago are dropped.
  const known = new LRUCache<string, Known>({ maxSize: largestDocument });

  return async (name: string): Promise<Known> => {
    // Comes before the request because the name becomes part of its path.
    if (!isPackageName(name)) {
      throw new Error(`"${name}" is no name of a package.`);
    }

    const before = known.get(name);
    const response = await request(`/${name.replace("/", "%2f")}`, {
      headers: {
        accept: "application/json",
        ...(before?.etag && { "if-none-match": before.etag }),
      },
    });

    // The registry answers so only to an etag that was sent, so the earlier document still holds.
    if (before && response.status === 304) {
      return before;
    }

    const text = await buffer(limitBytes(response.body, largestDocument));
    // Parsing comes before the cache is touched: a broken answer leaves the earlier entry in
    // place.
    const now = readDocument(name, JSON.parse(text.toString()), response.headers.get("etag"));
    // The size is that of the text, not of the parsed objects. As limitBytes and the cache have
    // the same limit, each document that was read fits. The cache takes only sizes above zero.
    known.set(name, now, { size: Math.max(text.length, 1) });

    return now;
  };
});

export const fetchRegistryDocumentImplementation = implement(
  fetchRegistryDocumentInjectable,
  (di) => async (name) => {
    // A bad name, a failed request, too long an answer and broken JSON all end as an error result,
    // not as a rejection.
    try {
      const { document } = await di.inject(getKnownPackageInjectable)(name);

      return result.ok(document);
    } catch (error) {
      return result.error(formatUnknownError(error));
    }
  },
);

const largestArchive = 50_000_000;

/** In milliseconds. */
const longestDownload = 60_000;

export const fetchArchiveInjectable = provide(
  fetchArchiveInjectionToken,
  (di) => async (name, version) => {
    // Asks the registry again, so a version published since the last call is found too.
    const { document, archives } = await di.inject(getKnownPackageInjectable)(name);
    const integrity = document.versions[version]?.integrity;
    const address = archives.get(version);

    if (!integrity || !address) {
      throw new Error(`The registry has no archive of ${name} ${version}.`);
    }

    // The library checks the integrity while the body is read, so a mismatch surfaces in the
    // `buffer` call below. The 60 seconds start here, and waiting for a place in the client counts
    // towards them.
    const { body, headers } = await di.inject(requestFromRegistryInjectable)(address, {
      integrity,
      signal: AbortSignal.timeout(longestDownload),
    });

    // Spares the download when the size is announced. A missing header counts as 0 and passes, and
    // then limitBytes decides.
    if (Number(headers.get("content-length")) > largestArchive) {
      throw new Error(`The archive of ${name} ${version} is too large.`);
    }

    return buffer(limitBytes(body, largestArchive));
  },
);
