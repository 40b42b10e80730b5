// Where the person model lies, and whether this machine can use it.
#pragma once

#include <string>

namespace native {

// The model installed with the program. Names the last candidate when there is none.
std::string findSegmentationModel();
std::string findSegmentationModel(const std::string& programFolder);

// These models take their input from -1 to 1.
bool wantsSignedInput(const std::string& modelPath);

// Loads the model once in the life of the process; later calls repeat the first answer.
bool isSegmentationModelAvailable(std::string& errorText);

}  // namespace native
