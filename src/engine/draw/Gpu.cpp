/*
 * Collects quads in batches and draws them through OpenGL ES 2. The setters only record settings;
 * `openBatch` copies them into a batch, and `flush` applies each batch's copy in order, so a later
 * change leaves waiting quads alone. `beginFrame` has to come first, because the shaders and the
 * scissor are scaled by the visible area it stores. Whatever deletes or overwrites a texture in
 * use must flush before it does.
 */
#include "engine/draw/Gpu.h"

#include <GLES2/gl2.h>

namespace {

enum Attribute : GLuint { posAttribute, shareAttribute, colorAttribute };

// `scale` is 2 divided by the visible size, so the visible area lands on -1 to 1, the range OpenGL
// shows. `shown` holds four separate fades, two along x and two along y; the fragment shader takes
// the smallest.
constexpr const char* vertexShader = R"(
    uniform vec2 origin, scale;
    attribute vec2 pos, share;
    attribute vec4 color;
    varying vec2 at;
    varying vec4 tint;
    #ifdef FADES
    uniform vec4 fadeStart, fadeSlope;
    varying vec4 shown;
    #endif
    void main() {
        gl_Position = vec4((pos - origin) * scale - 1.0, 0.0, 1.0);
        at = share;
        tint = color;
        #ifdef FADES
        shown = fadeStart + fadeSlope * pos.xyxy;
        #endif
    })";

// Medium precision can't tell the texels of an atlas page apart.
constexpr const char* fragmentShaderStart = R"(
    #ifdef GL_FRAGMENT_PRECISION_HIGH
    precision highp float;
    #else
    precision mediump float;
    #endif
    uniform sampler2D picture;
    uniform float threshold;
    varying vec2 at;
    varying vec4 tint;
    #ifdef FADES
    varying vec4 shown;
    #endif
    void main() {
        vec4 c = texture2D(picture, at) * tint;
        #ifdef FADES
        c *= clamp(min(min(shown.x, shown.y), min(shown.z, shown.w)), 0.0, 1.0);
        #endif
)";

// By look. Stone can come out brighter than white, which multiplied colours express as "more than their alpha".
constexpr std::array fragmentShaderEnds{
    "gl_FragColor = c; }",
    "gl_FragColor = vec4(vec3(min(0.4 * (c.r + c.g + c.b), max(max(c.r, c.g), max(c.b, c.a)))), c.a); }",
    "gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a); }",
    "if (c.a <= threshold) discard; gl_FragColor = c; }",
};

// A source that does not compile is noticed in `makeProgram`, where linking then fails.
void attachShader(GLuint program, GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);  // it goes with its program
}

GLuint makeProgram(Gpu::Look look, bool fades) {
    const GLuint program = glCreateProgram();
    // The define has to stand before the shader text, whose `#ifdef` lines depend on it.
    const std::string first = fades ? "#define FADES\n" : "";
    attachShader(program, GL_VERTEX_SHADER, first + vertexShader);
    attachShader(program, GL_FRAGMENT_SHADER, first + fragmentShaderStart + fragmentShaderEnds[size_t(look)]);
    // Locations take effect at linking, so they are bound before it. Being the same in every
    // program, they let the constructor describe the vertices once for all of them.
    glBindAttribLocation(program, posAttribute, "pos");
    glBindAttribLocation(program, shareAttribute, "share");
    glBindAttribLocation(program, colorAttribute, "color");
    glLinkProgram(program);
    GLint linked = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    std::array<char, 1024> reason{};
    glGetProgramInfoLog(program, reason.size(), nullptr, reason.data());
    glDeleteProgram(program);
    throw std::runtime_error(std::string("the graphics driver refuses a shader: ") + reason.data());
}

void describe(Attribute attribute, GLint count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(attribute);
    // Types other than float are normalised: a colour byte of 255 reaches the shader as 1.0. The
    // offset counts from the start of the array buffer bound at this moment.
    glVertexAttribPointer(attribute, count, type, type != GL_FLOAT, sizeof(Gpu::Vertex),
                          reinterpret_cast<const void*>(offset));
}

void setEnabled(GLenum feature, bool enabled) {
    (enabled ? glEnable : glDisable)(feature);
}

}  // namespace

Gpu::Gpu() : vertices_(4 * batchSize) {
    std::vector<GLushort> indices;
    // Two triangles share the four corners of a quad: the second quad gets 4, 5, 6 and 4, 6, 7.
    // Indices have 16 bits, so `vertices_` may not hold more than 65536 corners.
    for (size_t first = 0; first < vertices_.size(); first += 4)
        for (const size_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(GLushort(first + corner));
    glGenBuffers(GLsizei(buffers_.size()), buffers_.data());
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLushort)), indices.data(),
                 GL_STATIC_DRAW);
    describe(posAttribute, 2, GL_FLOAT, offsetof(Vertex, pos));
    describe(shareAttribute, 2, GL_FLOAT, offsetof(Vertex, share));
    describe(colorAttribute, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    glEnable(GL_BLEND);
    // Expects colours already multiplied by their alpha, hence `GL_ONE` for the source.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DITHER);
    glClearColor(0, 0, 0, 1);
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestTextureSide_);
}

Gpu::~Gpu() {
    // A program in use would only be marked for deletion, not freed.
    glUseProgram(0);
    for (const auto& kinds : programs_)
        for (const Program& program : kinds) glDeleteProgram(program.id);
    glDeleteBuffers(GLsizei(buffers_.size()), buffers_.data());
}

void Gpu::beginFrame(const Rect& visible, Size pixels) {
    visible_ = visible;
    pixels_ = pixels;
    quads_ = 0;
    batches_.clear();
    settings_ = {.scissor = visible};
    settingsChanged_ = true;
    drawCalls_ = quadsDrawn_ = 0;
    stencilCleared_ = false;
    glViewport(0, 0, GLsizei(pixels.width), GLsizei(pixels.height));
    // Clearing obeys the scissor and the colour mask, so both are reset first: the whole visible
    // area turns the scissor off, and a test at level 0 lets colours through again.
    useScissor(settings_.scissor);
    useStencil(StencilUse::test, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::openBatch(unsigned texture, Look look) {
    batches_.push_back({.settings = settings_, .texture = texture, .look = look});
    settingsChanged_ = false;
}

// Each batch's corners follow those of the batch before in `vertices_`. Only its own part is sent,
// so the shared indices can start from 0 each time: a batch of 3 quads sends 12 corners, draws 18
// indices and moves the pointer on by 12.
void Gpu::flush() {
    const Vertex* vertices = vertices_.data();
    for (const Batch& batch : batches_) {
        useScissor(batch.settings.scissor);
        useStencil(batch.settings.stencilUse, batch.settings.stencilLevel);
        useProgram(batch);
        glBindTexture(GL_TEXTURE_2D, batch.texture);
        // Filters belong to the texture, not to the draw call, so they are set for every batch;
        // the same sheet may be wanted both exact and smooth.
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, batch.fit == Fit::exact ? GL_NEAREST : GL_LINEAR);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(4 * batch.quads * sizeof(Vertex)), vertices, GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, GLsizei(6 * batch.quads), GL_UNSIGNED_SHORT, nullptr);
        vertices += 4 * batch.quads;
        ++drawCalls_;
        quadsDrawn_ += int(batch.quads);
    }
    quads_ = 0;
    batches_.clear();
    // No batch is left that a quad could join.
    settingsChanged_ = true;
}

void Gpu::useProgram(const Batch& batch) {
    const Fades& fades = batch.settings.fades;
    // Masks ignore fades, so their shape stays the same while the content fades.
    const bool fading = fades != Fades{} && batch.look != Look::mask;
    Program& program = programs_[size_t(batch.look)][fading];
    // Each pairing of look and fading is built the first time a batch needs it, then kept.
    if (!program.id) {
        const GLuint id = makeProgram(batch.look, fading);
        const auto uniform = [id](const char* name) { return glGetUniformLocation(id, name); };
        // A uniform that a program doesn't use gets location -1, and OpenGL ignores values set
        // there, so `threshold` can be set for every look.
        program = {
            id, uniform("origin"), uniform("scale"), uniform("threshold"), uniform("fadeStart"), uniform("fadeSlope")};
    }
    glUseProgram(program.id);
    glUniform2f(program.origin, visible_.origin.x, visible_.origin.y);
    glUniform2f(program.scale, 2 / visible_.size.width, 2 / visible_.size.height);
    glUniform1f(program.threshold, batch.settings.maskThreshold);
    if (fading) {
        glUniform4fv(program.fadeStart, 1, fades.start.data());
        glUniform4fv(program.fadeSlope, 1, fades.slope.data());
    }
}

// Rounds both edges and takes the size from their difference, so rectangles that touch in the
// world touch in pixels. At 1.5 pixels a point, one from 1 to 3 covers pixels 2 to 5, and its
// neighbour starts at 5. The horizontal scale serves both directions, which relies on the visible
// area having the shape of the frame.
void Gpu::useScissor(const Rect& world) {
    const auto pixel = [this](float points) {
        return GLint(std::lround(points * pixels_.width / visible_.size.width));
    };
    const Point start = world.origin - visible_.origin;
    const GLint left = pixel(start.x), bottom = pixel(start.y);
    setEnabled(GL_SCISSOR_TEST, world != visible_);
    glScissor(left, bottom, pixel(start.x + world.size.width) - left, pixel(start.y + world.size.height) - bottom);
}

// Raising and lowering draw no colour; they change the stencil by one where it equals `level`.
// Raising at 0 leaves 1 inside a shape, and a test at 1 then draws only there. Raising a second
// shape at 1 leaves 2 where both overlap. A test at level 0 needs no stencil at all.
void Gpu::useStencil(StencilUse use, int level) {
    const bool colours = use == StencilUse::test, used = !colours || level > 0;
    // Most frames never need the stencil, so it is cleared by the first batch that does, whole.
    if (used && !std::exchange(stencilCleared_, true)) {
        // The scissor would limit the clear to its rectangle, so it is off meanwhile and then put
        // back as it was.
        const bool scissored = glIsEnabled(GL_SCISSOR_TEST);
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_STENCIL_BUFFER_BIT);
        setEnabled(GL_SCISSOR_TEST, scissored);
    }
    setEnabled(GL_STENCIL_TEST, used);
    glStencilFunc(GL_EQUAL, level, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, colours ? GL_KEEP : use == StencilUse::raise ? GL_INCR : GL_DECR);
    glColorMask(colours, colours, colours, colours);
}

// Reads what has been flushed so far. OpenGL delivers the bottom row first, so rows are swapped in
// pairs: of 5 rows, 0 changes with 4 and 1 with 3, while the middle one stays.
Image Gpu::readFrame() const {
    Image frame(int(pixels_.width), int(pixels_.height));
    glReadPixels(0, 0, frame.width, frame.height, GL_RGBA, GL_UNSIGNED_BYTE, frame.pixels.data());
    for (int top = 0, bottom = frame.height - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&frame.at(0, top), &frame.at(0, top + 1), &frame.at(0, bottom));
    return frame;
}

void Gpu::setScissor(const Rect& world) {
    settings_.scissor = world;
    settingsChanged_ = true;
}

void Gpu::setFades(const Fades& fades) {
    // Setting the same fades again doesn't count as a change, unlike with the other setters.
    if (fades == settings_.fades) return;
    settings_.fades = fades;
    settingsChanged_ = true;
}

void Gpu::setStencil(StencilUse use, int level) {
    settings_.stencilUse = use;
    settings_.stencilLevel = level;
    settingsChanged_ = true;
}

void Gpu::setMaskThreshold(float alpha) {
    settings_.maskThreshold = alpha;
    settingsChanged_ = true;
}

// The texels are undefined until `upload` fills them. OpenGL ES 2 samples textures whose sides are
// no powers of two only with clamped edges, so the wrapping matters for singles of odd sizes.
unsigned Gpu::makeTexture(int width, int height) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    return texture;
}

// Replaces only the rectangle that starts at `column` and `row`, which must lie within the
// texture; the rest of a sheet keeps its texels.
void Gpu::upload(unsigned texture, int column, int row, const Image& image) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, column, row, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    image.pixels.data());
}

void Gpu::deleteTexture(unsigned texture) {
    flush();  // waiting quads may still show it
    // OpenGL ignores an id of 0, so the atlas may release a sheet that it has not made yet.
    glDeleteTextures(1, &texture);
}
