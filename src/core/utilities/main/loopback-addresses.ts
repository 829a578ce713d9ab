import { networkInterfaces } from "node:os";

/**
 * The addresses that programs try for "localhost". Who serves on one of them alone leaves the other to any user of
 * this computer. Not every computer has the second.
 */
export const getLoopbackAddresses = () => {
  const all = Object.values(networkInterfaces()).flat();

  return all.some((each) => each?.address === "::1")
    ? (["127.0.0.1", "::1"] as const)
    : (["127.0.0.1"] as const);
};
