/*
 * Turns a registry's answer about one tag into a scan result. The tag is asked for without a login
 * first, and again with the one from the pull secret if the registry hides it. The CVE names of
 * the first entry's components are then flattened into records. Findings stay undefined while
 * nothing tells of a scan, so callers can tell that from a clean image.
 */
import { isObject } from "#core/utilities/values/defined.ts";
import {
  type ImageScanResult,
  type ParsedImageName,
  ScanSource,
  type VulnerabilityRecord,
} from "../contracts.ts";
import { parsePullSecret } from "./pull-secrets.ts";
import { readJson } from "./read-json.ts";
import { encodeLogin, type ImageContext } from "./registry-client.ts";

type Component = {
  readonly name?: string;
  readonly version?: string;
  readonly severity?: string;
  readonly cves?: readonly string[];
};

type TagAnswer = {
  readonly components?: readonly Component[];
  readonly vuln_summary?: {
    /** Above 0 once it was scanned. */
    readonly last_scan_status?: number;
    readonly check_completed_at?: string;
  };
};

type Dependencies = Parameters<typeof parsePullSecret>[2] & {
  readonly fetch: (address: string, init?: RequestInit) => Promise<Response>;
};

/**
 * Registries may answer 404 for a private image so as not to tell that it exists, so both statuses
 * lead to a try with the login.
 */
const statusesOfHidden = [401, 404];

const fetchTag = async (
  host: string,
  { imageReference, pullCredentials }: ImageContext,
  { repository, image, digest, tag }: ParsedImageName,
  dependencies: Dependencies,
): Promise<readonly TagAnswer[]> => {
  const address = `${host}/api/v0/repositories/${repository}/${image}/tags/${digest ?? tag}`;
  let response = await dependencies.fetch(address);

  const login =
    pullCredentials && statusesOfHidden.includes(response.status)
      ? parsePullSecret(imageReference, pullCredentials.encodedCredentials, dependencies)
      : undefined;

  if (login) {
    // The refused answer is never read, so its body is cancelled to let go of the connection
    // before asking again.
    await response.body?.cancel();
    response = await dependencies.fetch(address, {
      headers: { authorization: `Basic ${encodeLogin(login)}` },
    });
  }

  // Another status than 200 leaves false here, which is no array and so ends in the same error as
  // an answer of the wrong shape.
  const answer = response.status === 200 && (await readJson(response));

  if (!Array.isArray(answer)) {
    throw new Error("Error response from Brisca");
  }

  return answer;
};

const toVulnerabilities = (
  { name = "", version = "", severity = "UNKNOWN", cves = [] }: Component,
  image: string,
): readonly VulnerabilityRecord[] =>
  cves.map((vulnerabilityID) => ({
    vulnerabilityID,
    title: "",
    resource: name,
    installedVersion: version,
    fixedVersion: "",
    severity: severity.toUpperCase(),
    primaryLink: "",
    image,
  }));

/** The findings of a registry that scans its images by itself. */
export const getScanResultOfBrisca = async (
  host: string,
  image: ImageContext,
  dependencies: Dependencies,
): Promise<ImageScanResult> => {
  const { imageReference } = image;
  const parsed = dependencies.parseImageName(imageReference);
  const [entry] = await fetchTag(host, image, parsed, dependencies);
  const { components, vuln_summary: summary } = isObject(entry) ? entry : {};
  // Matters only where the entry has no components: a status of 1 then gives an empty list, and 0
  // or a missing one gives undefined. An empty answer has no entry, and so gives undefined too.
  const wasScanned = (summary?.last_scan_status ?? 0) > 0;

  return {
    source: ScanSource.Brisca,
    scanDate: summary?.check_completed_at,
    vulnerabilities:
      components?.flatMap((component) => toVulnerabilities(component, imageReference)) ??
      (wasScanned ? [] : undefined),
    imageId: imageReference,
    imageMatch: parsed.digest ? "digest" : "tag",
  };
};
