/*
 * Hands the id of a cluster down the React tree, so that components read it with the hook and
 * needn't take it as a prop.
 */
import { createContext, useContext } from "react";

/** The cluster that the components below belong to. */
export const contextForClusterId = createContext<string | undefined>(undefined);

export const ClusterIdProvider = contextForClusterId.Provider;

export const useClusterId = (): string => {
  const clusterId = useContext(contextForClusterId);

  // Undefined is the default of the context, so this means that no provider is above.
  if (clusterId === undefined) {
    throw new Error("Tried to use the cluster id while not inside a cluster.");
  }

  return clusterId;
};
