import { BlockList, isIP, isIPv6 } from "node:net";

/**
 * Whether a host is among those that are reached without a proxy. A name stands for all below it, as in
 * "corp", ".corp" and "*.corp"; "10.0.0.0/8" for a network, and "*" for all hosts.
 */
export const isExcluded = (host: string, exclusions: readonly string[]): boolean =>
  // "example.com." is the full name of the same host.
  exclusions.some((exclusion) => isHostWithin(host.replace(/^\[|[\].]$/g, ""), exclusion));

const isHostWithin = (host: string, exclusion: string) => {
  const [network = "", bits = isIPv6(network) ? "128" : "32"] = exclusion.split("/");

  if (isIP(network)) {
    return isIP(host) !== 0 && isAddressWithin(host, network, Number(bits));
  }

  const name = exclusion.toLowerCase().replace(/^\*?\.|\.$/g, "");

  return name === "*" || host === name || host.endsWith(`.${name}`);
};

const isAddressWithin = (address: string, network: string, bits: number) => {
  const addresses = new BlockList();

  try {
    addresses.addSubnet(network, bits, familyOf(network));
  } catch {
    // Something like "10.0.0.0/255.0.0.0" must not keep all requests from being made.
    return false;
  }

  return addresses.check(address, familyOf(address));
};

const familyOf = (address: string) => (isIPv6(address) ? "ipv6" : "ipv4");
