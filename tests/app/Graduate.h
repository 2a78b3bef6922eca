#pragma once

struct Account;
class Content;

// Makes a character that the server has only drafted the player of most tests: he has a leader, two heroes and a few
// things, is called `Tester` unless he has a name, and stands past the tutorial.
void graduate(Account&, const Content&);
