import remarkGfm from "remark-gfm";
import remarkParse from "remark-parse";
import remarkRehype from "remark-rehype";
import { unified } from "unified";

// Reads Markdown as the page itself would, for texts that may take it long.

const processor = unified()
  .use(remarkParse)
  .use(remarkGfm)
  .use(remarkRehype, { allowDangerousHtml: true });

addEventListener("message", ({ data }: MessageEvent<string>) =>
  postMessage(processor.runSync(processor.parse(data))),
);

// Loading takes its time, which is not the text's.
postMessage("ready");
