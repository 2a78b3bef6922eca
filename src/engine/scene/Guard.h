#pragma once

// Tells the director's error hook of the exception being handled. Only inside a catch block.
void reportCaught();

// Runs somebody else's callback: a throw is reported with its trace, and the caller goes on.
template <class F>
void guarded(F&& callback) {
    try {
        callback();
    } catch (...) {
        reportCaught();
    }
}
