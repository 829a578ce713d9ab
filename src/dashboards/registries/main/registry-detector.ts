/*
 * Finds out the kind of a registry, from its hostname where possible and otherwise by a request to
 * its API. What a request reveals is kept for the life of the detector: an identified host joins
 * the known ones, and an address that stays unidentified is not asked again.
 */
import { url } from "#core/utilities/parsers/urls.ts";
import { DEFAULT_REGISTRY } from "../contracts.ts";
import { parseChallenge } from "./challenges.ts";

type RegistryType = "docker" | "gcr" | "brisca" | "quay" | "ecr";

type Dependencies = {
  readonly fetch: (address: string, init?: RequestInit) => Promise<Response>;
  /** That of the maker's registry service, empty where there is none. */
  readonly briscaHost: string;
};

/** The name of a host, without the scheme, the port and the path of its address. */
export const getHostname = (hostOrAddress: string): string => {
  const address = url.parse(
    hostOrAddress.includes("://") ? hostOrAddress : `https://${hostOrAddress}`,
  );

  return address.isOk ? address.value.hostname : "";
};

/** Each account has a registry in each region. */
export const hostOfEcr =
  /^(?<account>\d+)\.dkr\.ecr(?:-fips)?\.(?<region>[a-z0-9-]+)\.amazonaws\.com$/;

/** Tells what kind of registry a host is. */
export class RegistryDetector {
  readonly unidentifiedRegistries = new Set<string>();
  readonly #dependencies: Dependencies;
  /**
   * Keyed by hostname, while the unidentified ones are kept by their whole address. An unset host
   * is left out of it.
   */
  readonly #knownHosts: Map<string, RegistryType>;

  constructor(dependencies: Dependencies) {
    const { briscaHost } = dependencies;
    this.#dependencies = dependencies;
    this.#knownHosts = new Map([
      [DEFAULT_REGISTRY, "docker"],
      ["gcr.io", "gcr"],
      ...(briscaHost ? [[briscaHost, "brisca"] as const] : []),
      ["quay.io", "quay"],
    ]);
  }

  /** Without asking the host. */
  getKnownRegistryHostType(hostOrAddress: string): RegistryType | undefined {
    const host = getHostname(hostOrAddress);

    if (hostOfEcr.test(host)) {
      return "ecr";
    }

    // The dot before the known name matters: "eu.gcr.io" is of the kind "gcr", but "notgcr.io" is
    // not.
    return Array.from(this.#knownHosts).find(
      ([known]) => host === known || host.endsWith(`.${known}`),
    )?.[1];
  }

  async getRegistryType(address: string): Promise<RegistryType | undefined> {
    if (!address || this.unidentifiedRegistries.has(address)) {
      return undefined;
    }

    const known = this.getKnownRegistryHostType(address);

    if (known) {
      return known;
    }

    // If the request fails, the error goes to the caller and nothing is remembered, so the next
    // call asks again.
    const found = await this.getRegistryTypeFromApi(address);

    if (found) {
      this.#knownHosts.set(getHostname(address), found);
    } else {
      this.unidentifiedRegistries.add(address);
    }

    return found;
  }

  async getRegistryTypeFromApi(address: string): Promise<RegistryType | undefined> {
    const response = await this.#dependencies.fetch(`${address}/v2/`);
    await response.body?.cancel();

    // Judged by the service in the challenge, so an answer without a challenge leaves the kind
    // open, whatever its status.
    return parseChallenge(response.headers.get("www-authenticate"))?.parameters.service === "brisca"
      ? "brisca"
      : undefined;
  }
}
