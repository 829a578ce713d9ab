import { connect } from "node:net";

// Just what it takes to speak with the application: loading a library would take longer than the whole run.

const opcodes = { text: 1, binary: 2, close: 8, ping: 9, pong: 10 } as const;

/** Lengths from 126 on are written out in so many bytes, which 126 or 127 in their place announces. */
const sizesOfLength: Readonly<Record<number, number>> = { 126: 2, 127: 8 };

const createFrame = (opcode: number, payload: Uint8Array) => {
  const { length } = payload;
  const markOfLong = length < 65_536 ? 126 : 127;
  const mark = length < 126 ? length : markOfLong;
  const digits = 2 * (sizesOfLength[mark] ?? 0);

  return Buffer.concat([
    // The highest bits say that the frame is a whole message, and that it is masked, as it must be.
    Buffer.from([0x80 | opcode, 0x80 | mark]),
    Buffer.from(digits ? length.toString(16).padStart(digits, "0") : "", "hex"),
    // A mask of zeros leaves the payload as it is.
    Buffer.alloc(4),
    payload,
  ]);
};

/** The first frame of the bytes, or nothing while it is not whole. */
const readFrame = (bytes: Buffer) => {
  const [opcode = 0, mark = 0] = bytes;
  const start = 2 + (sizesOfLength[mark] ?? 0);

  if (bytes.length < start) {
    return undefined;
  }

  const length = start === 2 ? mark : Number.parseInt(bytes.toString("hex", 2, start), 16);
  const end = start + length;

  return bytes.length < end
    ? undefined
    : { opcode: opcode & 0x0f, payload: bytes.subarray(start, end), rest: bytes.subarray(end) };
};

/** Connects to a socket of this computer, and sends the first message along. */
export const openWebSocket = (
  socketPath: string,
  requestPath: string,
  firstMessage: string,
  onMessage: (bytes: Buffer) => void,
) => {
  const socket = connect(socketPath);
  const ended = Promise.withResolvers<number | undefined>();
  let unread: Buffer = Buffer.alloc(0);
  let isOpen = false;

  const take = (opcode: number, payload: Buffer) => {
    if (opcode === opcodes.ping) {
      socket.write(createFrame(opcodes.pong, payload));
    } else if (opcode === opcodes.close) {
      ended.resolve(payload.readUInt16BE());
    } else {
      onMessage(payload);
    }
  };

  socket.on("data", (bytes: Buffer) => {
    unread = Buffer.concat([unread, bytes]);

    if (!isOpen) {
      const endOfResponse = unread.indexOf("\r\n\r\n");

      if (endOfResponse === -1) {
        return;
      }

      isOpen = true;
      unread = unread.subarray(endOfResponse + 4);
    }

    for (let frame = readFrame(unread); frame; frame = readFrame(unread)) {
      unread = frame.rest;
      take(frame.opcode, frame.payload);
    }
  });
  // The end follows.
  socket.on("error", () => {});
  socket.on("close", () => ended.resolve(undefined));

  socket.write(
    [
      `GET ${requestPath} HTTP/1.1`,
      "Host: localhost",
      "Connection: Upgrade",
      "Upgrade: websocket",
      "Sec-WebSocket-Version: 13",
      // Tells apart servers that don't speak this protocol. Ours does.
      "Sec-WebSocket-Key: b3N0cmVsLWNsaS1ydW5zLQ==",
      "\r\n",
    ].join("\r\n"),
  );
  socket.write(createFrame(opcodes.text, Buffer.from(firstMessage)));

  return {
    send: (bytes: Uint8Array): void => {
      socket.write(createFrame(opcodes.binary, bytes));
    },
    /** The code that the other side closed with, or nothing when there is no other side. */
    ended: ended.promise,
  };
};
