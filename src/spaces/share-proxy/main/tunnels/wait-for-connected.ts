import { delay } from "es-toolkit";

/** Waits until a client is connected, for so many milliseconds at most. Gives whether it is. */
export const waitForConnected = async (
  client: { readonly connected: boolean },
  milliseconds = 1_000,
): Promise<boolean> => {
  for (let attempt = 0; attempt < 10 && !client.connected; attempt += 1) {
    await delay(milliseconds / 10);
  }

  return client.connected;
};
