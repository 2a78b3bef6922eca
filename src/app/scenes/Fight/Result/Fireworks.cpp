/*
 * Sets off a random number of particle bursts over a node, each at a random place and removed by
 * itself when it has burnt out.
 */
#include "app/scenes/Fight/Result/Fireworks.h"

#include "app/Data/Rules/HFunc.h"
#include "config.h"
#include "engine/figure/Particles.h"

void showYanhua(Node& sky) {
    // The number also gives the delay: three rockets burst after 0.3, 0.2 and 0.1 seconds.
    for (int64_t rocket = HFunc::random(1, 5); rocket > 0; --rocket)
        sky.after(0.1 * double(rocket), [&sky] {
            auto& burst = sky.add<Particles>("Particle/yanhua.plist");
            burst.pos = {float(HFunc::random(0, CONFIG_SCREEN_WIDTH)),
                         float(HFunc::random(CONFIG_SCREEN_HEIGHT / 2, CONFIG_SCREEN_HEIGHT))};
            burst.z = -1;  // behind what is to be read
            burst.removesWhenFinished = true;
        });
}
