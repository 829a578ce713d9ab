import { createPublicKey, verify } from "node:crypto";
import { z } from "zod";
import { getSignedText, type Release } from "../contracts.ts";

const feedSchema = z.object({
  version: z.string(),
  // It becomes a part of an address.
  file: z.string().regex(/^[\w.+-]+$/),
  size: z.number().int().positive(),
  sha512: z.string(),
  signature: z.string(),
});

/** News that anybody else may have written. */
export class UntrustedNewsError extends Error {}

/** The release that a feed tells of, if the maker of the application has signed it. Throws otherwise. */
export const readFeed = (name: string, content: unknown, publicKey: string): Release => {
  const { signature, ...release } = feedSchema.parse(content);
  const key = createPublicKey({
    key: Buffer.from(publicKey, "base64"),
    format: "der",
    type: "spki",
  });

  if (
    !verify(null, Buffer.from(getSignedText(name, release)), key, Buffer.from(signature, "base64"))
  ) {
    throw new UntrustedNewsError("The news of an update is not from the makers of Ostrel.");
  }

  return release;
};
