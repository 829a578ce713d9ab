// Helm keeps its releases in Secrets that it sends in the binary form of Kubernetes. This reads as much of
// that as Helm needs; everybody else is content with JSON.

/** How a field is read, or the fields of the message in it. */
type Field = "text" | "number" | "flag" | "data" | Message | { readonly entries: "text" | "data" };
type Message = { readonly fields: Readonly<Record<number, readonly [name: string, Field]>> };

const texts = { entries: "text" } as const;
const metadata: Message = {
  fields: {
    1: ["name", "text"],
    2: ["generateName", "text"],
    3: ["namespace", "text"],
    5: ["uid", "text"],
    6: ["resourceVersion", "text"],
    11: ["labels", texts],
    12: ["annotations", texts],
  },
};
const messages: Readonly<Record<string, Message>> = {
  DeleteOptions: {
    fields: { 1: ["gracePeriodSeconds", "number"], 4: ["propagationPolicy", "text"] },
  },
  Namespace: { fields: { 1: ["metadata", metadata] } },
  Secret: {
    fields: {
      1: ["metadata", metadata],
      2: ["data", { entries: "data" }],
      3: ["type", "text"],
      4: ["stringData", texts],
      5: ["immutable", "flag"],
    },
  },
};
const envelope: Message = {
  fields: {
    1: ["type", { fields: { 1: ["apiVersion", "text"], 2: ["kind", "text"] } }],
    2: ["content", "data"],
  },
};

const readValue = (value: Buffer | number, field: Field): unknown => {
  if (typeof value === "number") {
    return field === "flag" ? value === 1 : value;
  }

  return field === "text"
    ? value.toString()
    : field === "data"
      ? value.toString("base64")
      : typeof field === "object" && "fields" in field
        ? readMessage(value, field)
        : undefined;
};

const readMessage = (bytes: Buffer, { fields }: Message) => {
  const message: Record<string, unknown> = {};
  let position = 0;

  const readNumber = () => {
    for (let number = 0, factor = 1; ; factor *= 128) {
      const byte = bytes.readUInt8(position);
      position += 1;
      number += (byte & 127) * factor;

      if (byte < 128) {
        return number;
      }
    }
  };

  while (position < bytes.length) {
    const tag = readNumber();
    const length = readNumber();
    const value = (tag & 7) === 2 ? bytes.subarray(position, position + length) : length;
    const [name, field] = fields[tag >> 3] ?? [];
    position += typeof value === "number" ? 0 : length;

    if (name && typeof field === "object" && "entries" in field) {
      const entry = readMessage(value as Buffer, {
        fields: { 1: ["key", "text"], 2: ["value", field.entries] },
      });
      message[name] = { ...(message[name] ?? {}), [String(entry.key)]: entry.value ?? "" };
    } else if (name && field && (typeof value === "number" || length > 0)) {
      // Texts that are missing come as empty ones.
      message[name] = readValue(value, field);
    }
  }

  return message;
};

/** An object in the binary form, or undefined for kinds that aren't known here. */
export const readProtobuf = (bytes: Buffer): object | undefined => {
  const { type, content = "" } = readMessage(bytes.subarray("k8s\0".length), envelope) as {
    readonly type: { readonly apiVersion: string; readonly kind: string };
    readonly content?: string;
  };
  const message = messages[type.kind];

  return message && { ...type, ...readMessage(Buffer.from(content, "base64"), message) };
};
