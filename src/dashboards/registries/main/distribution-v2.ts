/*
 * Fetches manifests, lists of manifests and image configurations, and keeps them in files by
 * digest. The three public getters share one path: a tag is first resolved to a digest, then the
 * file cache is read, and only on a miss does the matching fetch method ask the registry. Those
 * fetch methods expect a reference that already carries a digest. An unsuccessful status or an
 * answer of an unexpected type becomes undefined, which is not cached, while broken JSON rejects.
 */
import { isObject } from "#core/utilities/values/defined.ts";
import {
  getRepositoryPath,
  type ImageConfiguration,
  type ImageManifest,
  type ImageScanResult,
  type ManifestList,
  type ManifestListEntry,
} from "../contracts.ts";
import { type FileCacheDependencies, readThroughFileCache } from "./file-cache.ts";
import { readJson } from "./read-json.ts";
import {
  type ImageContext,
  RegistryClient,
  type RegistryClientDependencies,
} from "./registry-client.ts";

// Each has one name by Docker, and one by the Open Container Initiative.
const manifestListTypes = [
  "application/vnd.docker.distribution.manifest.list.v2+json",
  "application/vnd.oci.image.index.v1+json",
] as const;
const manifestTypes = [
  "application/vnd.docker.distribution.manifest.v2+json",
  "application/vnd.oci.image.manifest.v1+json",
] as const;

type Dependencies = RegistryClientDependencies &
  FileCacheDependencies & {
    readonly directoryForManifest: string;
    readonly directoryForManifestList: string;
    readonly directoryForImageHistory: string;
  };

type AnyManifest = {
  readonly schemaVersion: number;
  readonly mediaType: string;
} & Readonly<Record<string, unknown>>;

/**
 * Parameters after a semicolon do not count: "application/json; charset=utf-8" is compared as
 * "application/json". A missing type becomes empty text, which is in none of the lists.
 */
const isOfType = (types: readonly string[], mediaType: string | null | undefined) =>
  types.includes(mediaType?.split(";")[0]?.trim() ?? "");

/** Build tools put their notes among the images, as those of a platform that is not known. */
const isImage = ({ platform }: ManifestListEntry) =>
  platform?.os !== "unknown" && platform?.architecture !== "unknown";

/**
 * The part after the colon takes no dot and no slash, so "sha256:../../other" is no digest and
 * never gets into an address.
 */
const isDigest = (text: string | null | undefined): text is string =>
  /^[a-z0-9]+(?:[.+_-][a-z0-9]+)*:[a-zA-Z0-9=_-]+$/.test(text ?? "");

/** Asks registries by the protocol that nearly all speak. */
export class DistributionV2 extends RegistryClient {
  readonly #dependencies: Dependencies;

  constructor(dependencies: Dependencies) {
    super(dependencies, { header: "registry/2.0", path: "v2" });
    this.#dependencies = dependencies;
  }

  getManifestList(image: ImageContext): Promise<ManifestList | undefined> {
    return this.#getByDigest(image, this.#dependencies.directoryForManifestList, (exact) =>
      this.fetchManifestList(exact),
    );
  }

  getManifest(image: ImageContext): Promise<ImageManifest | undefined> {
    return this.#getByDigest(image, this.#dependencies.directoryForManifest, (exact) =>
      this.fetchManifest(exact),
    );
  }

  getImageHistory(image: ImageContext): Promise<ImageConfiguration | undefined> {
    return this.#getByDigest(image, this.#dependencies.directoryForImageHistory, (exact) =>
      this.fetchImageHistory(exact),
    );
  }

  /** Registries tell nothing of what is wrong with an image. */
  async getVulnerabilities({ imageReference }: ImageContext): Promise<ImageScanResult> {
    return { imageId: imageReference, imageMatch: "digest" };
  }

  /** A tag may mean another image tomorrow, a digest never does. */
  async #getByDigest<Value>(
    image: ImageContext,
    folder: string,
    fetchValue: (image: ImageContext) => Promise<Value | undefined>,
  ): Promise<Value | undefined> {
    const { digest, imageName } = this.dependencies.parseImageName(image.imageReference);
    // A digest in the reference spares the request for the tag. Without an image name nothing is
    // asked at all.
    const found = digest ?? (imageName ? await this.getDigestByTag(image) : undefined);

    // The digest may come from a header of the registry as well as from the reference, so both are
    // checked here before use.
    if (!isDigest(found)) {
      return undefined;
    }

    // The tag is dropped from the reference, so app:1 and app:2 share one file when they mean the
    // same digest.
    const imageReference = `${imageName}@${found}`;

    return readThroughFileCache(
      imageReference,
      folder,
      () => fetchValue({ ...image, imageReference }),
      this.#dependencies,
    );
  }

  async fetchManifestList(image: ImageContext): Promise<ManifestList | undefined> {
    const response = await this.#ask(image, "manifests", manifestListTypes);
    // A registry without lists may answer 404 to a request that accepts only lists, so the same
    // digest is asked for once more as a plain manifest. One that ignores the accept header may
    // send a plain manifest at once, so that type is let through too.
    const answer =
      response.status === 404
        ? await this.fetchManifest(image)
        : await readManifest(response, [...manifestListTypes, ...manifestTypes]);

    if (!answer) {
      return undefined;
    }

    if (!isOfType(manifestTypes, answer.mediaType)) {
      const list = answer as unknown as ManifestList;

      // Notes are filtered out before the list is cached, so the stored file lacks them too. A
      // list without manifests becomes an empty one.
      return { ...list, manifests: (list.manifests ?? []).filter(isImage) };
    }

    // A plain manifest does not contain its own digest, so it is taken from the reference to make
    // a list of one entry. Its platform stays empty, as the manifest does not tell it.
    const { digest = "" } = this.dependencies.parseImageName(image.imageReference);

    return {
      schemaVersion: 2,
      mediaType: manifestListTypes[0],
      manifests: [
        { ...(answer.mediaType && { mediaType: answer.mediaType }), digest, platform: {} },
      ],
    };
  }

  async fetchManifest(image: ImageContext): Promise<ImageManifest | undefined> {
    return readManifest(await this.#ask(image, "manifests", manifestTypes), manifestTypes);
  }

  async fetchImageHistory(image: ImageContext): Promise<ImageConfiguration | undefined> {
    // Asks among the blobs, so the reference has to carry the digest of the configuration and not
    // that of a manifest.
    const response = await this.#ask(image, "blobs", ["application/json"]);

    return readRecord(response) as Promise<ImageConfiguration | undefined>;
  }

  async getDigestByTag(image: ImageContext): Promise<string | undefined> {
    const { tag } = this.dependencies.parseImageName(image.imageReference);

    if (!tag) {
      return undefined;
    }

    // Lists come first, so that an image of many platforms gets the digest of the whole list and
    // not that of one platform's manifest.
    for (const types of [manifestListTypes, manifestTypes]) {
      const response = await this.#ask(image, "manifests", types, tag);
      // Only the status and headers are needed, so the body is let go unread.
      await response.body?.cancel();

      // A registry may send a type that was not asked for, so the digest counts only if the
      // content type fits. Where it fits but the digest header is missing, the result is undefined
      // without a second request.
      if (response.ok && isOfType(types, response.headers.get("content-type"))) {
        return response.headers.get("docker-content-digest") ?? undefined;
      }
    }

    return undefined;
  }

  #ask(
    image: ImageContext,
    kind: "manifests" | "blobs",
    types: readonly string[],
    version?: string,
  ): Promise<Response> {
    const parsed = this.dependencies.parseImageName(image.imageReference);

    return this.sendApiRequest(
      image,
      `${getRepositoryPath(parsed)}/${kind}/${version ?? parsed.digest}`,
      { headers: { accept: types.join(", ") } },
    );
  }
}

/**
 * An unsuccessful status and JSON that is no object both give undefined. Text that is no JSON, or
 * an answer over the size limit, rejects from readJson.
 */
const readRecord = async (response: Response): Promise<object | undefined> => {
  if (!response.ok) {
    await response.body?.cancel();

    return undefined;
  }

  const answer = await readJson(response);

  return isObject(answer) ? answer : undefined;
};

const readManifest = async (
  response: Response,
  types: readonly string[],
): Promise<AnyManifest | undefined> => {
  const answer = (await readRecord(response)) as Partial<AnyManifest> | undefined;
  // The type in the body wins over the header. Manifests of the Open Container Initiative may
  // leave it out, and then the content type is filled in, so a manifest returned from here has its
  // type set.
  const mediaType =
    answer?.mediaType ?? response.headers.get("content-type")?.split(";")[0]?.trim() ?? "";

  return answer?.schemaVersion === 2 && isOfType(types, mediaType)
    ? { ...answer, schemaVersion: 2, mediaType }
    : undefined;
};
