import { skillMessageContentComponentInjectionToken } from "#assistant/chat/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { Div } from "#ui/elements/elements.ts";
import { showInvisibleCharacters } from "../invisible-characters.ts";

/** Two small lines, or as many as the call has: what is done, and with what. */
export const LabelledCall = ({
  label,
  children,
}: {
  readonly label: string;
  readonly children: string | readonly string[];
}) => (
  <Div $font={{ size: "xs", forceWrap: true }} $textSelectable>
    <Div $color="textMuted">{label}</Div>
    <Div $style={{ whiteSpace: "pre-wrap", overflowWrap: "anywhere" }}>
      {showInvisibleCharacters([children].flat().join(""))}
    </Div>
  </Div>
);

/** Shows the calls of a skill in chats, by a label and a text. */
export const getMessageContentOfSkill = <Parameters,>(
  kind: string,
  label: string,
  describe: (parameters: Parameters) => string,
) =>
  getInjectableComponent({
    id: `${kind}-skill-message-content`,
    injectionToken: skillMessageContentComponentInjectionToken.for(kind),
    Component: ({ invocationParameters }) => (
      <LabelledCall label={label}>{describe(invocationParameters as Parameters)}</LabelledCall>
    ),
  });
