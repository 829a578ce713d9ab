/*
 * Declares the action that fetches one node by name straight from the API of a cluster, past any
 * store.
 */
import type { Result } from "#core/utilities/results/result.ts";
import { declareAction, expectFound } from "../declare-action.ts";
import { type Node, nodeApiInjectionToken } from "./node.ts";

type NodeRequest = { readonly desc: { readonly name: string }; readonly init?: RequestInit };

export const gettingOfNode = declareAction("get-node", (di, clusterId) => {
  const api = di.inject(nodeApiInjectionToken, clusterId);

  // The outcome is a result, with the name in the message for a node that can't be found.
  return async (request: NodeRequest): Promise<Result<Node>> =>
    expectFound(`Failed to find Node "${request.desc.name}"`)(await api.getV2(request));
});

export const getNodeInjectionToken = gettingOfNode.injectionToken;
