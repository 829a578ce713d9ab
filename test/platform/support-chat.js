// Stands in for the chat of the support's vendor: it offers the same commands, and draws a box that says what it knows.

const box = document.createElement("div");
box.style.cssText =
  "position:fixed;right:20px;bottom:40px;width:300px;padding:16px;background:white;border:1px solid #999;font:14px sans-serif;display:none";
document.body.append(box);

const add = (text) => {
  box.append(Object.assign(document.createElement("p"), { textContent: text }));
};

const commands = {
  hide: () => {
    box.style.display = "none";
  },
  "chat:addTags": (tags) => add(tags.join(" ")),
  logout: () => {
    box.replaceChildren();
  },
  "chat:reauthenticate": () => authenticate(),
  display: () => (box.style.display === "none" ? "hidden" : "chat"),
  close: () => {},
};

const authenticate = () =>
  window.zESettings.webWidget.authenticate.chat.jwtFn((token) => add(`You are known by ${token}`));

window.zE = (_scope, command, argument) => commands[command](argument);
window.zE.activate = () => {
  box.style.display = "block";
  authenticate();
};
