/*
 * Takes references of images apart into registry, port, path, tag and digest. A reference is first
 * checked for its characters, then split at "@" and at its last colon, and the remaining name is
 * read as an https address to find the registry. Each step gives up with an empty object or
 * undefined, which the two parsers at the end turn into noImage or undefined instead of throwing.
 * Both keep their results in a cache by reference.
 */
import { make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { withLruCacheFor } from "#core/utilities/functions/lru-cache.ts";
import { url } from "#core/utilities/parsers/urls.ts";
import {
  normalizeRegistryHostname,
  type ParsedImageName,
  parseImageNameInjectionToken,
  parseImageTagInjectionToken,
} from "./contracts.ts";

export const domainAddressHasSecondLevelDomain = (host: string): boolean => host.includes(".");

/**
 * One character and up to 127 more, so 128 at most. An empty tag, as in "nginx:", fails too.
 */
export const isValidTag = (tag: string): boolean => /^\w[\w.-]{0,127}$/.test(tag);

/**
 * The slash is what tells a port from a tag: "host:5000/app" has a port, "host:5000" does not.
 */
export const imageHasPort = (reference: string): boolean => /:\d{1,6}\//.test(reference);

/**
 * With three or more segments the first counts as the registry, whatever it looks like. With two
 * it needs a dot or a colon, so "team/app" has none but "reg.corp/app" does.
 */
export const imageHasRegistry = (reference: string): boolean => {
  const [first = "", ...others] = reference.split("/");

  return others.length > 1 || (others.length === 1 && /[.:]/.test(first));
};

/**
 * Also true for an empty text, as at least one character is required.
 */
export const imageNameContainsInvalidCharacters = (reference: string): boolean =>
  !/^[\w.:\-/@+]+$/.test(reference);

/**
 * "latest" is assumed only without a digest, since a digest already names one exact image.
 */
export const getImageTag = ({ tag, digest }: Pick<ParsedImageName, "tag" | "digest">) =>
  tag ?? (digest ? undefined : "latest");

export const getImageId = ({
  imageName,
  tag,
  digest,
}: Pick<ParsedImageName, "imageName" | "tag" | "digest">): string =>
  digest ? `${imageName}@${digest}` : `${imageName}:${tag}`;

/** A cluster runs few images, but asks for them again and again. */
export const memoizeLru = <Outcome>(read: (reference: string) => Outcome) =>
  withLruCacheFor({ getKey: (reference: string) => reference, maxCacheSize: 2_000 })(read);

/** Separates "nginx:1.29" into its two parts. */
export const parseFullImageAndTagInjectable = make("parse-full-image-and-tag", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);

  return (reference: string): { readonly fullImage?: string; readonly tag?: string } => {
    const pieces = reference.split(":");

    if (pieces.length > 3) {
      logWarning(`[OSTREL-SECURITY] ${reference} has too many ':' separators`);

      return {};
    }

    if (pieces.length === 1 || (pieces.length === 2 && imageHasPort(reference))) {
      return { fullImage: reference };
    }

    // Cuts at the last colon: "host:5000/a:1" gives "host:5000/a" and "1".
    return { fullImage: pieces.slice(0, -1).join(":"), tag: pieces.at(-1) ?? "" };
  };
});

type DigestAndTag = {
  readonly fullImage?: string;
  /** Only there when the whole reference is one. */
  readonly fullMatch?: string;
  readonly digest?: string | undefined;
  readonly tag?: string | undefined;
};

export const getImageMatchDigestTagInjectable = make("get-image-match-digest-tag", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);
  const parseFullImageAndTag = di.inject(parseFullImageAndTagInjectable);

  return (reference: string): DigestAndTag => {
    if (imageNameContainsInvalidCharacters(reference)) {
      return {};
    }

    const [nameWithTag = "", digest] = reference.split("@");

    if (digest === "") {
      logWarning(`[OSTREL-SECURITY] ${reference} contains unexpected "@"`);

      return {};
    }

    const { fullImage, tag } = parseFullImageAndTag(nameWithTag);

    // The tag is compared with undefined so that an empty one is rejected and not taken for a
    // missing one.
    if (!fullImage || (tag !== undefined && !isValidTag(tag))) {
      logWarning(`[OSTREL-SECURITY] ${reference} contains invalid tag ${tag}`);

      return {};
    }

    return { fullImage, fullMatch: fullImage, digest, tag };
  };
});

export const parseImageTagInjectable = provide(parseImageTagInjectionToken, (di) => {
  const match = di.inject(getImageMatchDigestTagInjectable);

  return memoizeLru((reference) => {
    const { fullMatch, tag, digest } = match(reference);

    return fullMatch ? getImageTag({ tag, digest }) : undefined;
  });
});

/**
 * One object shared by all references that cannot be read, so it must not be changed.
 */
const noImage: ParsedImageName = {
  image: "",
  imageWithRepository: "",
  tag: undefined,
  digest: undefined,
  registry: undefined,
  port: undefined,
  repository: undefined,
  imageId: "",
  imageName: "",
};

type Place = {
  readonly path: string;
  readonly imageName: string;
  readonly registry?: string;
  readonly port?: number | undefined;
};

/** Addresses are read more freely than hosts are named: "10.1" would become "10.0.0.1". */
const findPlace = (fullImage: string): Place | undefined => {
  // Has to come before the address is parsed, as that would resolve ".." and turn
  // "reg.corp/../app" into another valid path.
  if (fullImage.split("/").some((segment) => ["", ".", ".."].includes(segment))) {
    return undefined;
  }

  if (!imageHasRegistry(fullImage)) {
    return { path: fullImage, imageName: fullImage };
  }

  const address = url.parse(`https://${fullImage}`);
  const [host] = fullImage.toLowerCase().split(/[:/]/);

  // A host that parsing has rewritten is refused. Both sides are in lower case, so "REG:5000/app"
  // passes.
  if (!address.isOk || address.value.hostname !== host) {
    return undefined;
  }

  const { port, pathname } = address.value;
  const registry = normalizeRegistryHostname(host);

  // The port is an empty text where none was given or where it is 443, and then adds nothing to
  // the name.
  return {
    path: pathname.slice(1),
    imageName: `${registry}${port && `:${port}`}${pathname}`,
    registry,
    port: port ? Number(port) : undefined,
  };
};

export const parseImageNameInjectable = provide(parseImageNameInjectionToken, (di) => {
  const match = di.inject(getImageMatchDigestTagInjectable);

  return memoizeLru((reference): ParsedImageName => {
    const { fullMatch, digest, tag: givenTag } = match(reference);
    const place = fullMatch && findPlace(fullMatch);

    if (!place) {
      return noImage;
    }

    const { path, imageName, registry, port } = place;
    // Only the first two segments are told apart: "p/q/app" gives repository "p" and image "q",
    // while imageName keeps the whole path.
    const [first = "", second] = path.split("/");
    const tag = getImageTag({ tag: givenTag, digest });

    return {
      image: second ?? first,
      imageWithRepository: second ? `${first}/${second}` : first,
      tag,
      digest,
      registry,
      port,
      repository: second ? first : undefined,
      imageId: getImageId({ imageName, tag, digest }),
      imageName,
    };
  });
});
