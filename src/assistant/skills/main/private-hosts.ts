/*
 * Tells whether a host name or address leads to a private network, by looking up its addresses and
 * checking them against a fixed list.
 */
import { lookup } from "node:dns/promises";
import { BlockList } from "node:net";
import { implement } from "#core/shared-functions/contracts.ts";
import { isPrivateHostInjectable } from "../private-hosts.ts";

const privateAddresses = new BlockList();

for (const [network, prefix] of [
  ["0.0.0.0", 8],
  ["10.0.0.0", 8],
  ["100.64.0.0", 10],
  ["127.0.0.0", 8],
  ["169.254.0.0", 16],
  ["172.16.0.0", 12],
  ["192.168.0.0", 16],
] as const) {
  privateAddresses.addSubnet(network, prefix);
}

// The prefix 127 leaves one bit free, so it covers "::" and "::1".
for (const [network, prefix] of [
  ["::", 127],
  ["fc00::", 7],
  ["fe80::", 10],
] as const) {
  privateAddresses.addSubnet(network, prefix, "ipv6");
}

export const isPrivateHostImplementation = implement(
  isPrivateHostInjectable,
  () => async (host) => {
    // Where only a proxy knows the names of hosts, it alone reaches them.
    const addresses = await lookup(host.replace(/^\[|\]$/g, ""), { all: true }).catch(() => []);

    // One private address among several is enough. A failed lookup gives an empty list, and so
    // false.
    return addresses.some(({ address, family }) =>
      privateAddresses.check(address, family === 6 ? "ipv6" : "ipv4"),
    );
  },
);
