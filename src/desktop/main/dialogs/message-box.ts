import type { Peer } from "../../connection/peer.ts";
import type { MessageBoxOptions } from "../../contracts.ts";
import {
  closeMessageBoxName,
  type MessageBoxRequest,
  showMessageBoxName,
} from "../../dialogs/requests.ts";

/**
 * Asks the user something in a window, and gives the index of the button he chose. It gives
 * `undefined` when the signal took the box away before, and rejects when the window goes.
 */
export const showMessageBox = async (
  peer: Peer,
  options: MessageBoxOptions,
  signal?: AbortSignal,
): Promise<number | undefined> => {
  if (signal?.aborted) {
    return undefined;
  }

  const request: MessageBoxRequest = { id: crypto.randomUUID(), options };
  const takeAway = () => peer.send(closeMessageBoxName, request.id);
  signal?.addEventListener("abort", takeAway);

  try {
    return (await peer.request(showMessageBoxName, request)) as number | undefined;
  } finally {
    signal?.removeEventListener("abort", takeAway);
  }
};
