import type { Peer } from "../../connection/peer.ts";
import type {
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SaveDialogOptions,
} from "../../contracts.ts";
import { showOpenDialogName, showSaveDialogName } from "../../dialogs/requests.ts";

/** Lets the user pick files or folders in a window. Rejects when the window goes. */
export const showOpenDialog = async (peer: Peer, options: OpenDialogOptions) =>
  (await peer.request(showOpenDialogName, options)) as OpenDialogAnswer;

/** Lets the user say where to save a file, and whether it may replace another. Rejects when the window goes. */
export const showSaveDialog = async (peer: Peer, options: SaveDialogOptions) =>
  (await peer.request(showSaveDialogName, options)) as SaveDialogAnswer;
