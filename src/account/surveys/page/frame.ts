import { startFrame } from "#shell/strangers-frames/page/frame/contracts.ts";
import { isSurveyCommand } from "../commands.ts";

// Runs beside the script of the survey service, whose interface this is: it works off what waits in the queue.

type Refiner = (command: string, ...args: readonly unknown[]) => void;
const page = globalThis as { _refinerQueue?: unknown[]; _refiner?: Refiner };

const queue: unknown[] = [];
page._refinerQueue = queue;
page._refiner = (...call) => void queue.push(call);

startFrame((message) => {
  if (isSurveyCommand(message)) {
    page._refiner?.(message.command, ...message.args);
  }
});
