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
    const socket = connect(await readlink(join(profile, "SingletonSocket")));
    socket.write(["START", process.cwd(), "browser", ...parameters].join("\0"));

    return (await text(socket)) === "ACK";
  } catch {
    return false;
  }
};
