import { Chain } from "./chain.ts";
import * as ends from "./iteration-ends.ts";
import * as steps from "./iteration-steps.ts";

/**
 * Walks anything iterable, item by item. What gives an iterable is lazy, and can be walked once.
 *
 *     const names = iter.chain(pods.values()).filter(isRunning).map((pod) => pod.name).toArray();
 */
export const iter = {
  ...steps,
  ...ends,
  chain: <Item>(items: Iterable<Item>) => new Chain(items),
};
