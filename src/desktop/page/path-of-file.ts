import { pathOfFileRequest } from "../connection/page-messages.ts";
import type { Peer } from "../connection/peer.ts";

/**
 * The path of a file that the user dropped or chose; empty for one that was made in the page.
 * Only the browser knows it, and it tells main alone: so the file itself is shown to main, as an
 * event that main has raised in this page.
 */
export const pathOfFile = async (main: Peer, file: File): Promise<string> => {
  const eventName = `file-${crypto.randomUUID()}`;

  const show = () => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(file);
    dispatchEvent(new DragEvent(eventName, { dataTransfer }));
  };

  addEventListener(`${eventName}-wanted`, show, { once: true });

  try {
    return String(await main.request(pathOfFileRequest, eventName));
  } finally {
    removeEventListener(`${eventName}-wanted`, show);
  }
};
