import { homedir } from "node:os";
import { basename, dirname } from "node:path";
import { getCliSocket } from "#shell/command-line/places.ts";
import {
  type CommandCall,
  closeCodes,
  runCommandPath,
  standardStreams,
} from "#shell/command-line/protocol.ts";
import { openWebSocket } from "./web-socket.ts";

// The command-line client: it has the application run a command, and lends it its standard streams.
// Kubectl calls it for every token, so it must start fast.

const { argv, env, platform } = process;

const address =
  env.OSTREL_CLI_API_SOCKET ??
  getCliSocket({ platform, homeFolder: homedir(), userName: env.USERNAME }).address;

const findWorkingFolder = () => {
  try {
    return process.cwd();
  } catch {
    // Kubectl also works in a folder that has been removed.
    return env.PWD ?? homedir();
  }
};

const call: CommandCall = { args: argv.slice(2), env, cwd: findWorkingFolder() };

/** Only read when the command asks: else it would take what is meant for the program that called. */
let input: AsyncIterator<Buffer> | undefined;

const readInput = async () => {
  input ??= process.stdin[Symbol.asyncIterator]();
  const { value } = await input.next();
  send(value ?? Buffer.alloc(0));
};

/** The path of a socket can't be long. From within the folder it is short, however deep that lies. */
const goToSocket = (path: string) => {
  if (platform === "win32") {
    return path;
  }

  try {
    process.chdir(dirname(path));
  } catch {
    // Without the folder, there is no socket either.
  }

  return basename(path);
};

const { send, ended } = openWebSocket(
  goToSocket(address.replace(/^unix:\/\//, "")),
  runCommandPath,
  JSON.stringify(call),
  (message) => {
    const bytes = message.subarray(1);

    if (message[0] === standardStreams.input) {
      void readInput();
    } else if (message[0] === standardStreams.output) {
      process.stdout.write(bytes);
    } else {
      process.stderr.write(bytes);
    }
  },
);

// Whoever reads the output may leave before its end.
process.stdout.on("error", ({ message }) => {
  process.stderr.write(`${message}\n`, () => process.exit(1));
});

ended.then((code) => {
  if (code === undefined) {
    process.stderr.write("Ostrel does not answer. Is it running?\n");
  }

  // What was written may still be on its way.
  process.stdout.write("", () =>
    process.stderr.write("", () => process.exit(code === closeCodes.completed ? 0 : 1)),
  );
});
