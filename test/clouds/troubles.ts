import type { ServerResponse } from "node:http";

/** How a cloud can fail to answer: by a status, with half of its answer, with another's, or not at all. */
export const troubles = [
  401,
  403,
  429,
  500,
  "half an answer",
  "the page of a proxy",
  "no answer",
] as const;

export type Trouble = (typeof troubles)[number];

/** Answers in the place of a cloud that would say `text`. */
export const answerInTrouble = (response: ServerResponse, trouble: Trouble, text: string): void => {
  if (trouble === "no answer") {
    response.destroy();
  } else if (trouble === "half an answer") {
    response.end(text.slice(0, text.length / 2));
  } else if (trouble === "the page of a proxy") {
    response.writeHead(200, { "content-type": "text/html" }).end("<html>Sign in to the network");
  } else {
    response
      .writeHead(trouble, { "content-type": "application/json" })
      .end(JSON.stringify({ error: { code: trouble, message: "Out of order" } }));
  }
};
