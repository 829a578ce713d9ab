import { lookup } from "node:dns/promises";
import { BlockList } from "node:net";
import { once } from "es-toolkit";
import { implement } from "#core/shared-functions/contracts.ts";
import { isPrivateHostInjectable } from "../contracts.ts";

const privateNetworks = [
  ["0.0.0.0", 8, "ipv4"],
  ["10.0.0.0", 8, "ipv4"],
  ["100.64.0.0", 10, "ipv4"],
  ["127.0.0.0", 8, "ipv4"],
  ["169.254.0.0", 16, "ipv4"],
  ["172.16.0.0", 12, "ipv4"],
  ["192.168.0.0", 16, "ipv4"],
  ["::", 127, "ipv6"],
  ["fc00::", 7, "ipv6"],
  ["fe80::", 10, "ipv6"],
] as const;

/** Made when it is first needed: pages of tests load this module, too, and have no such lists. */
const getPrivateAddresses = once(() => {
  const addresses = new BlockList();

  for (const [network, prefix, family] of privateNetworks) {
    addresses.addSubnet(network, prefix, family);
  }

  return addresses;
});

export const isPrivateHostImplementation = implement(
  isPrivateHostInjectable,
  () => async (host) => {
    // Where only a proxy knows the names of hosts, it alone reaches them.
    const addresses = await lookup(host.replace(/^\[|\]$/g, ""), { all: true }).catch(() => []);

    return addresses.some(({ address, family }) =>
      getPrivateAddresses().check(address, family === 6 ? "ipv6" : "ipv4"),
    );
  },
);
