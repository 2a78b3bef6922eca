#pragma once

// The tags by which talents tell fighters apart.
enum class FeatureType { Zhong = 1, Fei, Zuo, Default };
