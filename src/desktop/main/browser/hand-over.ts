import { readlink } from "node:fs/promises";
import { connect } from "node:net";
import { join } from "node:path";
import { text } from "node:stream/consumers";

/**
 * Gives the running browser of a profile the arguments of a further start, as its own program would,
 * but without the time that a process takes to start. Answers false when that cannot be done here.
 */
export const handOverToBrowser = async (
  profile: string,
  parameters: readonly string[],
): Promise<boolean> => {
  try {
    const path = await readlink(join(profile, "SingletonSocket"));
    const socket = connect({ path, signal: AbortSignal.timeout(5_000) });
    socket.write(["START", process.cwd(), "browser", ...parameters].join("\0"));

    return (await text(socket)) === "ACK";
  } catch {
    return false;
  }
};
