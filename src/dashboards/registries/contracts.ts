import { escapeRegExp } from "es-toolkit";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

/** The public Docker registry, to which images belong that name none. */
export const DEFAULT_REGISTRY = "docker.io";

/** How bad a finding is, the worst first. */
export const vulnerabilitySeverities = ["CRITICAL", "HIGH", "MEDIUM", "LOW", "UNKNOWN"] as const;

export type Severity = (typeof vulnerabilitySeverities)[number];

/** Who has scanned an image. */
export const ScanSource = {
  LocalTrivy: "Trivy",
  TrivyOperatorApi: "TrivyOperator",
  Brisca: "Brisca",
} as const;

/** The parts of "reg.corp:5000/team/app:1.2". All texts are empty for what is no image reference. */
export type ParsedImageName = {
  readonly image: string;
  /** "team/app", without what may follow. The whole path is in `imageName`. */
  readonly imageWithRepository: string;
  readonly tag: string | undefined;
  readonly digest: string | undefined;
  readonly registry: string | undefined;
  readonly port: number | undefined;
  readonly repository: string | undefined;
  /** The name with its digest, or else with its tag. */
  readonly imageId: string;
  /** All before the tag and the digest. */
  readonly imageName: string;
};

/** "index.docker.io" is one of many names of the public registry. */
export const normalizeRegistryHostname = (host: string): string =>
  host === DEFAULT_REGISTRY || host.endsWith(`.${DEFAULT_REGISTRY}`) ? DEFAULT_REGISTRY : host;

/** The path of an image at its registry: "library/nginx" */
export const getRepositoryPath = ({ imageName, registry }: ParsedImageName): string => {
  const path = registry ? imageName.slice(imageName.indexOf("/") + 1) : imageName;
  const isPublic = [undefined, DEFAULT_REGISTRY].includes(registry);

  return isPublic && !path.includes("/") ? `library/${path}` : path;
};

/** The same for all ways to name an image without its version: "docker.io/library/nginx" for "nginx". */
export const getFullImageName = (parsed: ParsedImageName): string => {
  const { registry = DEFAULT_REGISTRY, port } = parsed;

  return `${registry}${port ? `:${port}` : ""}/${getRepositoryPath(parsed)}`;
};

/** Each part of a name may have "*" in place of any letters. */
const matchesHost = (pattern: string, host: string) => {
  const parts = pattern.split(".");
  const partsOfHost = host.split(".");

  return (
    parts.length === partsOfHost.length &&
    parts.every((part, index) =>
      new RegExp(`^${part.split("*").map(escapeRegExp).join(".*")}$`, "i").test(
        partsOfHost[index] ?? "",
      ),
    )
  );
};

/**
 * Whether a login of a pull secret is for an image, as Kubernetes sees it. Its key is a host, such as
 * "reg.corp:5000" or "*.reg.corp", an address, such as "https://index.docker.io/v1/", or the beginning of the
 * image's name: "reg.corp/team".
 */
export const isKeyOfRegistry = (key: string, image: ParsedImageName): boolean => {
  const { registry = "", port } = image;
  const [, host = "", portOfKey = "", path = ""] =
    /^(?:https?:\/\/)?([^:/]+)(?::(\d+))?(?:\/(?:v[12](?:\/|$))?(.*))?$/i.exec(key) ?? [];

  return (
    matchesHost(normalizeRegistryHostname(host.toLowerCase()), registry) &&
    portOfKey === String(port ?? "") &&
    getRepositoryPath(image).startsWith(path)
  );
};

/** Gives the same object for the same reference. */
export const parseImageNameInjectionToken =
  getServiceInjectionToken<(reference: string) => ParsedImageName>("parse-image-name");

/** The tag, "latest" where there is neither a tag nor a digest, and nothing for what is no reference. */
export const parseImageTagInjectionToken =
  getServiceInjectionToken<(reference: string) => string | undefined>("parse-image-tag");

export type VulnerabilityRecord = {
  readonly vulnerabilityID: string;
  readonly title: string;
  /** The package that has it. */
  readonly resource: string;
  readonly installedVersion: string;
  readonly fixedVersion: string;
  readonly severity: string;
  /** A web page about it. */
  readonly primaryLink: string;
  /** The id of the image it was found in. */
  readonly image: string;
};

/** A known fault of a package in an image. */
export class Vulnerability implements VulnerabilityRecord {
  readonly vulnerabilityID: string;
  readonly title: string;
  readonly resource: string;
  readonly installedVersion: string;
  readonly fixedVersion: string;
  readonly severity: string;
  readonly primaryLink: string;
  readonly image: string;

  constructor(record: VulnerabilityRecord) {
    this.vulnerabilityID = record.vulnerabilityID;
    this.title = record.title;
    this.resource = record.resource;
    this.installedVersion = record.installedVersion;
    this.fixedVersion = record.fixedVersion;
    this.severity = record.severity;
    this.primaryLink = record.primaryLink;
    this.image = record.image;
  }

  getId(): string {
    return this.vulnerabilityID;
  }

  getName(): string {
    return this.title;
  }
}

export type Scanner = {
  readonly name?: string;
  readonly vendor?: string;
  readonly version?: string;
};

export type ImageScanResult = {
  readonly source?: (typeof ScanSource)[keyof typeof ScanSource];
  readonly scanDate?: string | undefined;
  /** Missing when the image was not scanned, and empty when it is clean. */
  readonly vulnerabilities?: readonly VulnerabilityRecord[] | undefined;
  readonly imageId: string;
  /** By what the scanned image was found. A tag may have come to mean another image since. */
  readonly imageMatch: "digest" | "tag";
  readonly scanner?: Scanner | undefined;
};

/** A Secret by which a pod's images are pulled. */
export type PullCredentials = {
  readonly secretName: string;
  /** The value of ".dockerconfigjson" as the cluster holds it, in Base64. */
  readonly encodedCredentials: string;
};

/** The service of a registry that runs in the cluster itself. */
export type LocalRegistryService = {
  readonly name: string;
  readonly namespace: string;
  readonly port: number;
};

export type RegistryRequest = readonly [
  imageReference: string,
  clusterId: string,
  pullCredentials: PullCredentials | undefined,
  localRegistryService: LocalRegistryService | undefined,
];

export type Platform = {
  readonly os?: string | undefined;
  readonly architecture?: string | undefined;
};

/** The image of one platform, in the list of an image that has several. */
export type ManifestListEntry = {
  readonly mediaType?: string;
  readonly digest: string;
  readonly size?: number | undefined;
  readonly platform?: Platform | undefined;
};

export type ManifestList = {
  readonly schemaVersion: number;
  readonly mediaType?: string;
  readonly manifests: readonly ManifestListEntry[];
};

type ImageLayer = { readonly digest: string; readonly size?: number };

export type ImageManifest = {
  readonly schemaVersion: number;
  readonly mediaType?: string;
  readonly config?: { readonly digest?: string };
  readonly layers?: readonly ImageLayer[];
};

/** A step by which an image was built. */
export type HistoryEntry = {
  readonly created?: string;
  readonly created_by?: string;
  readonly comment?: string;
  /** The step has changed no files, so no layer belongs to it. */
  readonly empty_layer?: boolean;
};

/** The configuration that an image has of itself. */
export type ImageConfiguration = Platform & {
  readonly created?: string;
  readonly history?: readonly HistoryEntry[];
};

// What windows ask main about images at their registries

export const getDigestByTagChannel = getRequestChannel<RegistryRequest, string | undefined>(
  "get-digest-by-tag-channel",
);

export const getRegistryVulnerabilitiesChannel = getRequestChannel<
  RegistryRequest,
  ImageScanResult
>("get-registry-vulnerabilities-channel");

export const getManifestChannel = getRequestChannel<RegistryRequest, ImageManifest | undefined>(
  "get-manifest-channel",
);

export const getManifestListChannel = getRequestChannel<RegistryRequest, ManifestList | undefined>(
  "get-manifest-list-channel",
);

/** The digest of the reference is that of the image's configuration. */
export const getImageHistoryChannel = getRequestChannel<
  RegistryRequest,
  ImageConfiguration | undefined
>("get-image-history-channel");
